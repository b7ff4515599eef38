namespace Tidewarden.Client;

/// <summary>Makes the button beside it lead to a page of the main screen, and out of all dialogs.</summary>
public sealed class JumpToPageButton : Component
{
    [Bound] private NavigationPageIndex _page = NavigationPageIndex.Wheel;

    protected override void Awake()
    {
        Node.Require<Button>().Clicked += () =>
        {
            UIManager.Instance.CloseAllWinNotBottom();
            NavigationMgr.Instance.JumpToAssignedPage(_page);
        };
    }
}
