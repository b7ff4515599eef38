namespace Tidewarden.Client;

/// <summary>A box for the player's own wishes.</summary>
public sealed class WishTreeTargetItemSelf : WishTreeTargetItemBase
{
    [Bound] private Node _hookGO = null!;

    /// <summary>Triggers "Active" and "Idle".</summary>
    [Bound] private Animator _boxAnimator = null!;

    /// <summary>Trigger "Show".</summary>
    [Bound] private Animator _effectAnimator = null!;
    [Bound] private RewardPreviewItem _rewardItem = null!;
    [Bound] private Node[] _canGetEffectGoList = [];

    protected override WishTreeTargetType Type => WishTreeTargetType.Self;

    protected override string CountText(int wishes) => Language.GetText("WishTree.SelfWish.Count", Utils.FormatMoneyString($"{wishes}"));

    protected override WishTreeTargetBoxStatus GetNewStatus() =>
        Targets.WishCount < Target.Value ? Unreached()
        : Targets.CanGetReward(Target.Id) ? WishTreeTargetBoxStatus.CanGet
        : WishTreeTargetBoxStatus.HasGet;

    protected override void ShowStatus(WishTreeTargetBoxStatus status)
    {
        bool canGet = status == WishTreeTargetBoxStatus.CanGet;
        _hookGO.SetActive(status == WishTreeTargetBoxStatus.HasGet);
        foreach (Node glow in _canGetEffectGoList) glow.SetActive(canGet);
        _boxAnimator.SetTrigger(canGet ? "Active" : "Idle");
        _effectAnimator.SetTrigger("Show");
    }

    protected override void FillReward(RewardData reward) => _rewardItem.SetItem(reward.GetRewardByIndex(0));
}
