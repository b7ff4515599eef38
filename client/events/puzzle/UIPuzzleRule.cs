namespace Tidewarden.Client;

/// <summary>The puzzle's rules, with the reward in their third section.</summary>
public sealed class UIPuzzleRule : UIWin
{
    private const int SectionWithReward = 2;

    [Bound] private Template _titlePrefab = null!, _rewardItemPrefab = null!;
    [Bound] private Node _contentTrans = null!;

    protected override void OnAwake()
    {
        UIRuleTitlesItem[] sections = RuleSections.Fill(_contentTrans, _titlePrefab, "UI.Puzzle");
        var reward = _rewardItemPrefab.Instantiate<UIRuleRewardItem>(_contentTrans);
        reward.Init("", UIPuzzle.Data?.Reward ?? new RewardData());
        sections.ElementAtOrDefault(SectionWithReward)?.Insert(reward.Node, afterLines: 1);
    }
}
