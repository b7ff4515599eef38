namespace Tidewarden.Client;

/// <summary>The card that the wheel's jackpot can be. So far it needs no scratching, and shows its prize at once.</summary>
public static class UIScratchCardWheel
{
    public static void OpenCard(pb.ScratchCardZhuanpanDestiny card, Action? onClose) =>
        RewardMgr.Instance.GetRewardDisplayInfo(card.RewardData).SetCompleteCallback(onClose).Display();
}
