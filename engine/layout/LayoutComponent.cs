namespace Tidewarden.Engine;

/// <summary>Base of the components whose settings, coming and going call for a new layout.</summary>
public abstract class LayoutComponent : Component
{
    protected override void OnEnable() => Invalidate();

    protected override void OnDisable() => Invalidate();

    protected override void OnParentChanged() => Invalidate();

    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (IsRunning) Invalidate();
    }

    private void Invalidate()
    {
        Layout.Invalidate(Node);
        if (Node.Parent != null) Layout.Invalidate(Node.Parent);
    }
}
