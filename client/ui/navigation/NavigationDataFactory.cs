namespace Tidewarden.Client;

public static class NavigationDataFactory
{
    /// <summary>Makes the page's record: of the class that is marked for it, whose constructor takes the name, or else a plain one.</summary>
    public static NavigationData CreateNavigationData(string navigationName)
    {
        Type? type = TypeScan.Marked<NavigationPageAttribute>().FirstOrDefault(found => found.Mark.NavigationName == navigationName).Type;
        return type is null ? new NavigationData(navigationName) : (NavigationData)Activator.CreateInstance(type, navigationName)!;
    }
}
