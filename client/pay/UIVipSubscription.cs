namespace Tidewarden.Client;

/// <summary>Where the subscription is offered.</summary>
public sealed class UIVipSubscription : UIWin
{
    public static IEnumerator Show(ReportTernaryModuleID openWay, ReportAction reportAction, ReportOperationType operationType, Action<object?>? onClose)
    {
        GameGeneralMiniLogicMgr.Instance.ReportSubscriptionAction(reportAction, openWay, operationType);
        yield return UIManager.Instance.OpenWin(WinID.UIVipSubscription, onClose);
    }
}

/// <summary>The subscriber's gift of the day. It leaves the showing to the common reward window.</summary>
public sealed class UIVipSubscriptionReward : UIWin
{
    protected override void OnOpen(object? openParams)
    {
        if (openParams is not RewardDisplayInfo gift) return;
        Close();
        gift.ShowVipBG().Display();
    }
}
