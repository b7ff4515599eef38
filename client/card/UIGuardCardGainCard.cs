namespace Tidewarden.Client;

/// <summary>A card that was won, and the task that ends with its window.</summary>
public sealed record GainGuardCardShowParam(RewardDetailData Card, GameTask? Task);

/// <summary>Presents one card that was won.</summary>
public sealed class UIGuardCardGainCard : UIWin
{
    public static IEnumerator Show(GainGuardCardShowParam param) =>
        UIManager.Instance.OpenWin(WinID.UIGuardCardGainCard, _ => param.Task?.Complete(), param);

    private sealed class Display : SpecialRewardDisplay
    {
        public override string Key => PropertyNames.GuardCard;
        protected override WinID Window => WinID.UIGuardCardGainCard;

        protected override IEnumerator Open(RewardDetailData entry, Action onDone) =>
            UIGuardCardGainCard.Show(new GainGuardCardShowParam(entry, null));
    }
}
