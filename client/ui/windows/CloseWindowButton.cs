namespace Tidewarden.Client;

/// <summary>Lets the button on its node close the window above it, unless the window's own code listens to that button.</summary>
public sealed class CloseWindowButton : Component, IPointerCloser
{
    protected override void Awake() => Node.Require<Button>().DefaultClick = Node.GetAbove<UIWin>() is { } window ? window.CloseWithoutParam : null;
}
