namespace Tidewarden.Client;

/// <summary>Makes the button beside it lead to a page of the main screen, and out of the dialog in which it stands.</summary>
public sealed class JumpToPageButton : Component
{
    [Bound] private NavigationPageIndex _page = NavigationPageIndex.Wheel;

    protected override void Awake() => Node.Require<Button>().Clicked += () =>
    {
        if (Node.GetAbove<UIWin>() is { winType: WinType.Popup } dialog) dialog.Close();
        NavigationMgr.Instance.JumpToAssignedPage(_page);
    };
}
