namespace Tidewarden.Client;

/// <summary>Opens a box of cards.</summary>
public sealed class UIGuardCardBoxAnimation : UIWin
{
    public static IEnumerator Show(RewardDetailData box) => UIManager.Instance.OpenWin(WinID.UIGuardCardBoxAnimation, null, box);

    private sealed class Display : SpecialRewardDisplay
    {
        public override string Key => PropertyNames.GuardCardBox;
        protected override WinID Window => WinID.UIGuardCardBoxAnimation;

        protected override IEnumerator Open(RewardDetailData entry, Action onDone) => UIGuardCardBoxAnimation.Show(entry);
    }
}
