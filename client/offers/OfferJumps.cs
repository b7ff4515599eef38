namespace Tidewarden.Client;

/// <summary>The jumps to gift bags and other offers.</summary>
internal static class OfferJumps
{
    [Jump(JumpType.FirstPay)]
    private static void ToFirstPay()
    {
        if (ActivityCenterMgr.Instance.GetActDataByID(ActivityName.TriplePay) is ActDataTriplePay { IsDone: false } activity)
            GiftBagMgr.Instance.TryTriggerTriplePayGiftBag(activity.Type);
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
    private static void ToSceneGiftBag()
    {
        // Not part of the jump, which holds the input: the bag may have to wait until the player has closed a pop-up.
        GiftBagData bag = GiftBagMgr.Instance.GetCurGiftBagData("payPackage");
        if (bag.productID != "") CoroutineProxy.Start(GiftBagMgr.Instance.ShowGiftBagPanel(bag));
    }

    [Jump(JumpType.MultiGiftBag)]
    private static void ToMultiGiftBag() => GiftBagMgr.Instance.TryTriggerMultiPayGiftBag();

    [Jump(JumpType.AchieveGiftBag, Activity = ActivityName.AchievePackage)]
    private static void ToAchieveGiftBag() => AchieveGiftBagMgr.Instance.ShowAchieveGiftBagPanel(AchieveSceneOpenType.Icon);

    [Jump(JumpType.BigPack)]
    private static void ToBigPack() => BigPackMgr.Instance.Enter();
}
