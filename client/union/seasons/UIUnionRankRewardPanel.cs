namespace Tidewarden.Client;

/// <summary>The last season's result. Both buttons collect the reward for it.</summary>
public sealed class UIUnionRankRewardPanel : UIWin
{
    [Bound] private UIUnionRankItem _myRankItem = null!;
    [Bound] private VirtualList _rankVlist = null!;
    [Bound] private Button _rewardBtn = null!, _closeBtn = null!;

    private UnionRewardRank? _unionRewardRank;
    private UnionInfoData _myRewardRank = new();
    private List<UnionInfoData> _rewardRankList = [];

    /// <summary>A claim was sent since the window has opened.</summary>
    private bool _hasTryReward;

    protected override void OnAwake()
    {
        _rewardBtn.Clicked += Claim;
        _closeBtn.Clicked += Claim;
        _rankVlist.OnRequestItem = item =>
        {
            if (_rewardRankList.ElementAtOrDefault(item.Index) is { } union)
                item.Node.Require<UIUnionRankItem>().SetData(union, isPower: false, item.Index + 1, isMine: false, showReward: true);
        };
    }

    protected override void OnOpen(object? openParams)
    {
        _hasTryReward = false;
        _unionRewardRank = UnionManager.Instance.GetUnionModel().GetUnionRewardRank();
        _unionRewardRank.OnRankRewardListChangedEvent += Show;
        Show(_unionRewardRank.MyUnion, _unionRewardRank.List); // it may have come before the window
    }

    protected override void OnWinDisable() => _unionRewardRank?.OnRankRewardListChangedEvent -= Show;

    private void Show(UnionInfoData own, List<UnionInfoData> unions)
    {
        _myRewardRank = own;
        _rewardRankList = [.. unions];
        _rankVlist.Rebuild(unions.Count);
        _myRankItem.SetData(own, isPower: false, own.Rank, isMine: true, showReward: true);
    }

    private void Claim()
    {
        // Before the board has come, only the server knows the place.
        if (_rewardRankList.Count > 0 && UnionConfig.Instance.GetUnionRankRewardConfigByRankNum(_myRewardRank.Rank) is null)
        {
            TopTip.Show(Language.GetText("ui.unionRewardPanel.noRankTip"));
            Finish();
        }
        else if (_hasTryReward)
        {
            Close();
        }
        else
        {
            _hasTryReward = true;
            CoroutineProxy.Start(UnionRequest.UnionSeasonRankReward(isPaid =>
            {
                if (isPaid) Finish();
            }));
        }
    }

    private void Finish()
    {
        UnionManager.Instance.SetSeasonRankReward(false);
        Close();
    }
}
