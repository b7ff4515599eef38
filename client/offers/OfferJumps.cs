namespace Tidewarden.Client;

/// <summary>The jumps to gift bags and other offers.</summary>
internal static class OfferJumps
{
    [Jump(JumpType.FirstPay)]
    private static void ToFirstPay()
    {
        if (TryOpen(ActivityName.TriplePay)) return;
        if (ActivityCenterMgr.Instance.GetActDataByID(ActivityName.TriplePay) is ActDataTriplePay { IsDone: false } activity)
            GiftBagMgr.Instance.TryTriggerTriplePayGiftBag(new GiftBagMgr.TripleGiftBagParam(activity.Type, overPopups: true));
    }

    [Jump(JumpType.SuperGiftBag)]
    private static void ToSuperGiftBag()
    {
        SuperGiftBagMgr.Instance.TryShow(wait4Prepare: false);
        DailyFlag.Instance.DeleteFlag(DailyFlag.SuperGiftBag);
    }

    [Jump(JumpType.CumuRecharge, Activity = ActivityName.PayCumulation)]
    private static IEnumerator ToCumuRechagre() => JumpInfoHelper.Open(WinID.UIPayCumulation);

    [Jump(JumpType.SingleRecharge, Activity = ActivityName.SingleRecharge)]
    private static IEnumerator ToSingleRecharge() => JumpInfoHelper.Open(WinID.UISingleRecharge);

    [Jump(JumpType.ActivityConsume, Activity = ActivityName.Consume)]
    private static IEnumerator ToActivityConsume() => JumpInfoHelper.Open(WinID.UIActivityConsume);

    [Jump(JumpType.GrowBox, Activity = ActivityName.GrowBox)]
    private static IEnumerator ToGrowBox() => GrowBoxMgr.Instance.OpenWin();

    [Jump(JumpType.SceneGiftBag)]
    private static IEnumerator ToSceneGiftBag() =>
        GiftBagMgr.Instance.ShowGiftBagPanel(GiftBagMgr.Instance.GetCurGiftBagData(ActivityName.ScenePayPackage), overPopups: true);

    [Jump(JumpType.MultiGiftBag)]
    private static void ToMultiGiftBag()
    {
        if (!TryOpen(ActivityName.MultiPay))
            GiftBagMgr.Instance.TryTriggerMultiPayGiftBag(new GiftBagMgr.MultiGiftBagParam(null, null, overPopups: true));
    }

    [Jump(JumpType.AchieveGiftBag, Activity = ActivityName.AchievePackage)]
    private static void ToAchieveGiftBag() => AchieveGiftBagMgr.Instance.ShowAchieveGiftBagPanel(AchieveSceneOpenType.Icon);

    [Jump(JumpType.BigPack, Activity = ActivityName.BigPack)]
    private static void ToBigPack() => BigPackMgr.Instance.Enter();

    /// <summary>Opens the bag if it is on offer, whatever the purse holds: the player has asked for it.</summary>
    private static bool TryOpen(string activity)
    {
        if (!ActivityCenterMgr.Instance.IsActivityShow(activity)) return false;
        CoroutineProxy.Start(GiftBagMgr.Instance.ShowGiftBagPanel(GiftBagMgr.Instance.GetCurGiftBagData(activity), overPopups: true));
        return true;
    }
}
