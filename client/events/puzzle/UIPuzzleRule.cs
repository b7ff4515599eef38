namespace Tidewarden.Client;

/// <summary>The puzzle's rules, with the reward in their third block.</summary>
public sealed class UIPuzzleRule : UIWin
{
    private const int BlockWithReward = 2;

    [Bound] private Template _titlePrefab = null!, _rewardItemPrefab = null!;
    [Bound] private Node _contentTrans = null!;

    protected override void OnAwake()
    {
        string[][] lines = UISimpleRuleWin.GetDoubleContsByLggKey("UI.Puzzle", out string[] titles) ?? [];
        foreach ((int index, string title) in titles.Index())
        {
            var block = _titlePrefab.Instantiate<UIRuleTitlesItem>(_contentTrans);
            block.InitTitle(index + 1, title);
            foreach ((int number, string line) in lines[index].Index())
            {
                block.AddContent(line);
                if (index == BlockWithReward && number == 0)
                    _rewardItemPrefab.Instantiate<UIRuleRewardItem>(block.Node).Init("", UIPuzzle.Data?.Reward ?? new RewardData());
            }
        }
    }
}
