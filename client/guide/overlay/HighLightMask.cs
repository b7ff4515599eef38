namespace Tidewarden.Client;

/// <summary>
/// A tint with a hole of exactly the finger's target. It catches the pointer everywhere else, also in the margin of the dark mask's hole.
/// </summary>
public sealed class HighLightMask : Graphic, IPointerFilter
{
    /// <summary>The camera of the mask's canvas; null on an overlay canvas.</summary>
    [Bound] private Camera? uiCamera;
    [Bound] private Rect? _arrow;
    [Bound] private Rect _copyTargetRectTransform = null!;

    private Rect? _targetRectTransform;
    private Vector2 _targetPosition, _targetCenter, _targetSize;
    private bool _isValid;

    /// <summary>Without a target, as for a thing in the scene, the mask neither draws anything nor catches the pointer.</summary>
    public void SetTarget(Rect? target)
    {
        _targetRectTransform = target;
        Update();
    }

    public bool Catches(Vector2 screen, Camera? camera) =>
        _isValid && !_copyTargetRectTransform.Area.Contains(ScreenSpace.ToLocal(_copyTargetRectTransform.Node, screen, camera));

    protected override void Update()
    {
        Change(ref _isValid, _targetRectTransform?.Node is { IsDestroyed: false, ActiveInTree: true });
        if (!_isValid) return;
        Rect target = _targetRectTransform!;
        Vector2 center = GuideTarget.ToScreen(target.Node, target.Node.ToWorld(target.Area.Center.WithZ()));
        bool hasMoved = Change(ref _targetPosition, center);
        bool hasNewSize = Change(ref _targetSize, target.Size);
        if (!hasMoved && !hasNewSize) return;
        _targetCenter = ScreenSpace.ToLocal(Node, center, uiCamera);
        Vector3 place = Node.ToWorld(_targetCenter.WithZ());
        _arrow?.Node.Position = place;
        _copyTargetRectTransform.Node.Position = place;
        _copyTargetRectTransform.Size = _targetSize;
    }

    protected override void Build(QuadMesh mesh)
    {
        if (!_isValid) return;
        Box outer = Rect.Area, inner = new(_targetCenter - _targetSize / 2, _targetSize);
        AddStrip(mesh, outer.Left, outer.Bottom, inner.Left, outer.Top);
        AddStrip(mesh, inner.Left, inner.Top, inner.Right, outer.Top);
        AddStrip(mesh, inner.Right, outer.Bottom, outer.Right, outer.Top);
        AddStrip(mesh, inner.Left, outer.Bottom, inner.Right, inner.Bottom);
    }

    private static void AddStrip(QuadMesh mesh, float left, float bottom, float right, float top) =>
        mesh.Add(new Box(left, bottom, right - left, top - bottom), null, Color.White);
}
