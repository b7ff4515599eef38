namespace Tidewarden.Client;

/// <summary>Opens a lucky box and shows what was inside.</summary>
public sealed class UILuckyBox : UIWin
{
    public sealed record OpenParam(RewardDetailData BoxReward, Action? OnDisplayDone);

    public static IEnumerator Show(OpenParam param) => UIManager.Instance.OpenWin(WinID.UILuckyBox, _ => param.OnDisplayDone?.Invoke(), param);

    private sealed class Display : SpecialRewardDisplay
    {
        public override string Key => PropertyNames.LuckyBox;
        protected override WinID Window => WinID.UILuckyBox;
        protected override bool ReportsDone => true;

        protected override IEnumerator Open(RewardDetailData entry, Action onDone) => UILuckyBox.Show(new OpenParam(entry, onDone));
    }
}
