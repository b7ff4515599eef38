namespace Tidewarden.Client;

/// <summary>The final rank and its reward. Both buttons claim it; the fourth failure lets the player go.</summary>
public sealed class IslandChampionRewardPanel : UIWin
{
    private const int MostTries = 4;

    [Bound] private Button _closeBtn = null!;
    [Bound] private Button _confirmBtn = null!;
    [Bound] private Text _randText = null!;
    [Bound] private Node _rewardAreaGo = null!;
    [Bound] private List<RewardPreviewItem> _rewardItem = [];
    [Bound] private Node _effectGo = null!;

    private int _retryTime;
    private bool _isClaiming;

    protected override void OnAwake()
    {
        _closeBtn.Clicked += OnClaim;
        _confirmBtn.Clicked += OnClaim;
        _rewardAreaGo.SetActive(false);
        _effectGo.SetActive(false);
    }

    protected override void OnOpen(object? openParams)
    {
        _retryTime = 0;
        Run(ShowEffect());
        _randText.Value = $"N0.{IslandChampionshipMgr.Instance.Data.Rank}";
        InitRewards();
    }

    private IEnumerator ShowEffect()
    {
        _effectGo.SetActive(false);
        yield return Wait.Seconds(_popup?.showDuration ?? 0);
        _effectGo.SetActive(true);
        AudioPlayer.Play("SmashEggsFinalReward.mp3");
    }

    private void InitRewards()
    {
        // The board may be older than the final rank.
        IslandChampionshipData data = IslandChampionshipMgr.Instance.Data;
        RewardData? reward = data.RankRewardCfgDic.GetValueOrDefault(data.Rank);
        _rewardAreaGo.SetActive(reward is { RewardCount: > 0 });
        if (reward is { RewardCount: > 0 }) reward.ShowForRewardPreviewItem(_rewardItem);
    }

    private void OnClaim()
    {
        if (!_isClaiming) CoroutineProxy.Start(GetReward());
    }

    private IEnumerator GetReward()
    {
        _isClaiming = true;
        try
        {
            yield return IslandChampionshipMgr.Instance.RequestRewardData(success =>
            {
                if (!success) _retryTime++;
                if (success || _retryTime >= MostTries) this.Alive()?.Close();
            });
        }
        finally
        {
            _isClaiming = false;
        }
    }
}
