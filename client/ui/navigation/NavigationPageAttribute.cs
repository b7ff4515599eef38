namespace Tidewarden.Client;

/// <summary>
/// Gives a page to a feature. On a class it names the page's <see cref="NavigationData"/>; on a static method without parameters, which
/// may be a routine, it names what fills the page when the pager is made.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Method)]
public sealed class NavigationPageAttribute(string navigationName) : Attribute
{
    public string NavigationName => navigationName;
}
