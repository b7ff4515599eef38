namespace Tidewarden.Client;

/// <summary>The reward of a finished picture: once, or for gems twice.</summary>
[EndsWith(ActivityName.Pic)]
public sealed class UIPuzzleRewardDetail : UIWin
{
    private const float AmountScale = 0.7f;

    /// <summary>What reports call the paid second reward.</summary>
    private const string ReportedProp = "116";

    [Bound] private Button _btnClaim = null!, _btnDoubleClaim = null!;
    [Bound] private RewardPreviewItem[] _rewards = [];
    [Bound] private Text _priceText = null!;

    protected override void OnAwake()
    {
        _btnClaim.Clicked += () => Claim(false);
        _btnDoubleClaim.Clicked += OnDoubleClaimBtnClicked;
    }

    protected override void OnOpen(object? openParams)
    {
        if (UIPuzzle.Data is not { } data) return;
        _priceText.Value = Utils.FormatNum(data.extraRewardPrice);
        data.Reward.ShowForRewardPreviewItem(_rewards);
        foreach (RewardPreviewItem item in _rewards) item.SetTextScale(AmountScale);
        if (data.extraRewardRemainCount > 0) ReportHelper.ReportExtraReward(ReportedProp);
    }

    private void OnDoubleClaimBtnClicked()
    {
        if (UIPuzzle.Data is not { } data) return;
        if (data.extraRewardRemainCount < 1)
        {
            CoroutineProxy.Start(UIConfirmOption.Show(Language.GetText("UI.Puzzle.DoubleReward.noExchangeCount")));
        }
        else if (Global.userData.Diamond.Value < data.extraRewardPrice)
        {
            TopTip.Show(Language.GetText("UI.Puzzle.DoubleReward.noDiamond"));
            UIPayVerify.Show(data.extraRewardPrice, new ReportModules(ReportPrimaryModuleID.action, ReportSecondaryModuleID.pic));
        }
        else
        {
            Claim(true);
        }
    }

    private void Claim(bool isExtra)
    {
        Close();
        UIPuzzle.Instance.Alive()?.GetReward(isExtra);
    }
}
