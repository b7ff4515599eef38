namespace Tidewarden.Client;

/// <summary>Makes the button beside it lead to a page of the main screen.</summary>
public sealed class JumpToPageButton : Component
{
    [Bound] private NavigationPageIndex _page = NavigationPageIndex.Wheel;

    protected override void Awake() => Node.Require<Button>().Clicked += () => NavigationMgr.Instance.JumpToAssignedPage(_page);
}
