namespace Tidewarden.Engine;

/// <summary>
/// Quads that change in every frame. Below a canvas they are drawn in their turn among its graphics, anywhere else by the cameras
/// that see the node's layer. Lengths are in points in both places, so one template serves for both.
/// </summary>
public abstract class Drawing : Component
{
    private static readonly QuadMesh Mesh = new();

    // Bound, so that a copy of the node goes on with the copy of the view.
    [Bound] private Component? _view;

    [Bound] public Color Color { get; set; } = Color.White;

    public float Alpha { get => Color.A; set => Color = Color.WithAlpha(value); }

    [Bound] public bool Additive { get; set; }

    /// <summary>In the scene: how many points make one unit of the node's space.</summary>
    [Bound] public float PointsPerUnit { get; set; } = 100;

    /// <summary>A factor on all that is drawn, but not on where particles are born.</summary>
    [Bound] public float PointSize { get; set; } = 1;

    /// <summary>In the scene: as <see cref="Renderer.SortingLayer"/>.</summary>
    [Bound] public int SortingLayer { get; set { field = value; Sort(); } }

    /// <summary>In the scene: as <see cref="Renderer.Order"/>.</summary>
    [Bound] public int Order { get; set { field = value; Sort(); } }

    private protected bool InCanvas => _view is CanvasView;

    /// <summary>From points about the node to the world.</summary>
    private protected Matrix4x4 PointsToWorld => Matrix4x4.CreateScale(InCanvas ? PointSize : PointSize / PointsPerUnit) * Node.LocalToWorld;

    /// <summary>Adds the quads, with their corners in the world.</summary>
    /// <param name="facing">The rotation of the camera or canvas.</param>
    internal abstract void Build(QuadMesh mesh, Quaternion facing);

    protected override void OnEnable() => ChooseView();

    protected override void OnParentChanged() => ChooseView();

    protected override void OnDestroy() => _view?.DestroyNow();

    private void ChooseView()
    {
        bool inCanvas = Node.GetAbove<Canvas>() is not null;
        if (_view is not null && inCanvas == InCanvas) return;
        _view?.DestroyNow();
        _view = inCanvas
            ? Node.Add<CanvasView>(view =>
            {
                view.Owner = this;
                view.CatchesPointer = false;
            })
            : Node.Add<SceneView>(view => view.Owner = this);
        Sort();
    }

    private void Sort()
    {
        if (_view is SceneView view)
        {
            view.SortingLayer = SortingLayer;
            view.Order = Order;
        }
    }

    private void Paint(Quaternion facing, Color tint, in PaintStyle style)
    {
        if (!IsRunning || Color.A <= 0) return;
        Mesh.Clear();
        Build(Mesh, facing);
        Painter.Draw(Mesh, Matrix4x4.Identity, Color * tint, style with { Additive = Additive });
    }

    private sealed class CanvasView : Graphic
    {
        [Bound] public Drawing? Owner { get; set; }

        internal override void Paint(float alpha, in PaintStyle style) =>
            Owner?.Paint(Canvas!.Node.Rotation, (Color * Shade).WithAlpha(Alpha * alpha), style with { Grey = style.Grey || Grey });

        protected override void Build(QuadMesh mesh) { }
    }

    private sealed class SceneView : Renderer
    {
        [Bound] public Drawing? Owner { get; set; }

        protected override void Draw(Camera camera) => Owner?.Paint(camera.Node.Rotation, Color.White, new PaintStyle { DepthTest = true });
    }
}
