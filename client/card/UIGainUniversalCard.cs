namespace Tidewarden.Client;

/// <summary>Presents a card that can stand in for any other.</summary>
public sealed class UIGainUniversalCard : UIWin
{
    public sealed record OpenParam(Action? OnCardHold, Action? OnDisplayDone, bool BeginWithMask);

    public static IEnumerator Show(OpenParam param) =>
        UIManager.Instance.OpenWin(WinID.UIGainUniversalCard, _ => param.OnDisplayDone?.Invoke(), param);

    private sealed class Display : SpecialRewardDisplay
    {
        public override string Key => PropertyNames.UniversalCard;
        protected override WinID Window => WinID.UIGainUniversalCard;
        protected override bool ReportsDone => true;

        protected override IEnumerator Open(RewardDetailData entry, Action onDone) =>
            UIGainUniversalCard.Show(new OpenParam(null, onDone, BeginWithMask: true));
    }
}
