namespace Tidewarden.Client;

/// <summary>The wheel page's button in the bottom bar. It is never locked.</summary>
public sealed class NavigationButtonWheel : NavigationButtonBase
{
    protected override void InitOperation() => _icon = Node.Require<Image>("IconContainer/Icon");
}
