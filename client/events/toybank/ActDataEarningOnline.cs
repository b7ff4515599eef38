namespace Tidewarden.Client;

/// <summary>The cash-out event's entry in the list of activities.</summary>
[ActivityRecord(ActivityName.EarningOnline)]
public sealed class ActDataEarningOnline(JsonNode? json) : ActivityData(json)
{
    /// <summary>Under these the main window notes that it, and its wheel, were looked at today.</summary>
    public const string ExposureIDWithdraw = "earningOnlineWithdraw";
    public const string ExposureIDLottery = "exposureIDLottery";

    public override void OnInitData()
    {
        if (!IsDone) EarningOnlineMgr.Instance.LoadConfig();
    }

    public override bool IsShowNotice()
    {
        if (!ActivityCenterMgr.Instance.HasCheckDetailToday(Id)) return true;
        EarningOnlineMgr manager = EarningOnlineMgr.Instance;
        return manager.IsInviteDataBack && manager.CanGetInvitSuccReward && manager.EarningOnlineInviteInfo.HasSuccessReward;
    }

    protected override IEnumerator HandleEntranceClick(ActivityPosition position)
    {
        if (position != ActivityPosition.ActivityPanel)
        {
            yield return UIEarningOnline.Open();
            yield break;
        }

        ActivityCenterMgr.Instance.RecordCheckDetailTimestamp(Id);
        yield return UIManager.Instance.OpenWin(WinID.UIEarningOnlineInvite);
    }
}

/// <summary>The event's button on the main screen. Its dot also tells of answers and of payments to share.</summary>
public sealed class MainEntranceItem_earningOnline : MainEntranceItem_Normal
{
    protected override void SetNotice() => _redPointGO?.SetActive(EarningOnlineMgr.Instance.HasEntranceNotice);
}
