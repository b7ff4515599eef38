namespace Tidewarden.Client;

public static class NavigationDataFactory
{
    /// <summary>Of the class that is marked for the page, whose constructor takes the id; else a plain record.</summary>
    public static NavigationData CreateNavigationData(string navigationName) =>
        TypeScan.Marked<NavigationPageAttribute>().FirstOrDefault(found => found.Mark.NavigationName == navigationName).Type is { } type
            ? (NavigationData)Activator.CreateInstance(type, navigationName)!
            : new NavigationData(navigationName);
}
