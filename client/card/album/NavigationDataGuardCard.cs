namespace Tidewarden.Client;

/// <summary>The cards' button counts wild cards, or else unread messages.</summary>
[NavigationPage(NavigationName.GuardCard)]
public sealed class NavigationDataGuardCard(string id) : NavigationData(id)
{
    private bool _isShowGreenNotice;

    private static GuardCardMgr? Cards => GuardCardMgr.Instance;

    /// <summary>While the collection is locked, its page could clear no number.</summary>
    private static bool IsLocked => !FucUnlockMgr.Instance.IsActOpen(ActivityName.GuardCard);

    public override bool IsShowSpecial() => !IsLocked && Cards?.UniversalCardNum > 0;

    public override bool IsShowRedNotice() => RedNoticeNum() > 0;

    public override bool IsShowGreenNotice() => _isShowGreenNotice && GreenNoticeNum() > 0;

    public override int RedNoticeNum() =>
        Cards is null || IsLocked ? 0
        : Cards.UniversalCardNum > 0 ? Cards.UniversalCardNum
        : Cards.MsgNoticeNum;

    public override bool IsSelectedHideDotNotice() => false;

    public void TriggerRedNotice()
    {
        RefreshNoticeStatus();
        RefreshSpecialStatus();
    }

    public void TriggerGreenNotice()
    {
        _isShowGreenNotice = true;
        RefreshNoticeStatus();
    }

    public void ClearNotice()
    {
        _isShowGreenNotice = false;
        RefreshNoticeStatus();
    }
}
