namespace Tidewarden.Client;

/// <summary>Presents a frame for the player's head.</summary>
public sealed class UIGainHeadFrame : UIWin
{
    public static IEnumerator Show(RewardDetailData frame, Action<object?>? onClose) =>
        UIManager.Instance.OpenWin(WinID.UIGainHeadFrame, onClose, frame);

    private sealed class Display : SpecialRewardDisplay
    {
        public override string Key => PropertyNames.HeadFrame;
        protected override WinID Window => WinID.UIGainHeadFrame;
        protected override bool ReportsDone => true;

        protected override IEnumerator Open(RewardDetailData entry, Action onDone) => UIGainHeadFrame.Show(entry, _ => onDone());
    }
}
