namespace Tidewarden.Client;

/// <summary>A row of a rule window: a text, and a reward of any length.</summary>
public sealed class UIRuleRewardDetail : Component
{
    [Bound] private Text _innerText = null!;
    [Bound] private Node _rewardLayout = null!;
    [Bound] private Template _rewardItemPlus = null!;

    private readonly List<RewardPreviewItem> _rewardViewItem = [];

    public void SetItem(string inner, RewardData ruleData)
    {
        _innerText.Node.SetActive(inner != "");
        _innerText.Value = inner;
        ruleData.ShowByAutoLoadPreviewItem(_rewardItemPlus, _rewardLayout, _rewardViewItem);
    }
}
