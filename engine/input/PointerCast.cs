namespace Tidewarden.Engine;

public readonly record struct PointerHit(Node Node, Camera? Camera);

/// <summary>Finds what lies under a place of the screen, in the reverse order of drawing.</summary>
public sealed class PointerCast
{
    private static readonly PointerCast Shared = new();

    private readonly List<Renderer> _seen = [];
    private readonly List<PointerHit> _hits = [];
    private Vector2 _screen;
    private Camera? _camera;
    private Ray _ray;
    private int _wanted;
    private Node? _dragCover;

    private PointerCast() { }

    private bool HasEnough => _hits.Count >= _wanted;

    /// <summary>Whether a press on the node's middle would be for it, and not for something in front.</summary>
    public static bool Reaches(Node node)
    {
        Vector3 middle = node.ToWorld((node.Rect?.Area.Center ?? default).WithZ());
        for (Node? part = node; part is not null; part = part.Parent) middle += part.Rect?.Ahead ?? default;
        return TopMost(ScreenSpace.ToScreen(middle, node.ViewCamera))?.Node is { } top && (top == node || top.IsBelow(node));
    }

    public static PointerHit? TopMost(Vector2 screen) => Shared.Cast(screen, 1) is [var hit, ..] ? hit : null;

    /// <summary>The top-most <see cref="DragCover"/> that the last cast went through.</summary>
    internal static Node? PassedDragCover => Shared._dragCover;

    /// <summary>All that would catch the pointer there, the top-most first.</summary>
    public static List<PointerHit> All(Vector2 screen) => [.. Shared.Cast(screen, int.MaxValue)];

    private List<PointerHit> Cast(Vector2 screen, int wanted)
    {
        _hits.Clear();
        _screen = screen;
        _wanted = wanted;
        _dragCover = null;
        if (!new Box(Vector2.Zero, Screen.Size).Contains(screen)) return _hits;
        CastThrough(null);
        IReadOnlyList<Camera> cameras = Camera.All;
        for (int i = cameras.Count - 1; i >= 0 && !HasEnough; i--)
            if (cameras[i] is { CatchesPointer: true, Target: null } camera && camera.ScreenArea.Contains(screen))
                CastThrough(camera);
        return _hits;
    }

    private void CastThrough(Camera? camera)
    {
        _camera = camera;
        _ray = ScreenSpace.RayAt(_screen, camera);
        Renderer.Gather(camera, _seen);
        for (int i = _seen.Count - 1; i >= 0 && !HasEnough; i--)
            if (_seen[i] is Canvas canvas && GroupsAboveCatch(canvas.Node)) Search(canvas.Node, canvas);
        _seen.Clear();
        if (camera is not null && !HasEnough && PointerShape.Cast(_ray, camera.Mask) is { } shape)
            _hits.Add(new PointerHit(shape.Node, camera));
    }

    private static bool GroupsAboveCatch(Node node) =>
        node.Parent is not { } parent || parent.Get<CanvasGroup>() is not { IsRunning: true, CatchesPointer: false } && GroupsAboveCatch(parent);

    /// <summary>What one node throws makes that node untouchable, and no other: the player may need those to get away from it.</summary>
    private void Search(Node node, Canvas canvas)
    {
        Ray ray = _ray;
        try
        {
            if (node.Rect is { } rect) _ray = ray with { Origin = ray.Origin - rect.Ahead };
            SearchBranch(node, canvas);
        }
        catch (Exception error)
        {
            Log.Exception(error, $"The pointer over {node.Path}");
        }
        finally
        {
            _ray = ray;
        }
    }

    private void SearchBranch(Node node, Canvas canvas)
    {
        bool childrenShow = true;
        foreach (Component component in node.ComponentArray)
        {
            if (component is Canvas inner && (!inner.CatchesPointer || inner.IsLeftOutOf(canvas))) return;
            if (!component.IsRunning) continue;
            if (component is CanvasGroup { CatchesPointer: false }) return;
            if (component is IPointerFilter filter && !filter.Catches(_screen, _camera)) return;
            if (component is Mask mask)
                childrenShow = _ray.TryHitPlane(node, out Vector2 inMask) && mask.Shows(inMask);
        }

        if (childrenShow)
        {
            for (int i = node.ChildList.Count - 1; i >= 0 && !HasEnough; i--)
                if (node.ChildList[i].Active) Search(node.ChildList[i], canvas);
        }

        foreach (Component component in node.ComponentArray)
        {
            if (HasEnough || component is not Graphic { IsRunning: true, CatchesPointer: true } graphic) continue;
            if (!_ray.TryHitPlane(node, out Vector2 local) || !graphic.Contains(local)) continue;
            if (graphic is DragCover) _dragCover ??= node;
            else _hits.Add(new PointerHit(node, _camera));
            return;
        }
    }
}
