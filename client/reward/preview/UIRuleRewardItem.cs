namespace Tidewarden.Client;

/// <summary>A row of a rule window: a title, and a reward in a fixed number of slots.</summary>
public sealed class UIRuleRewardItem : Component
{
    [Bound] private Text _title = null!;
    [Bound] private RewardPreviewItem[] _rewards = [];

    public void Init(string title, RewardData reward)
    {
        _title.Node.SetActive(title != "");
        _title.Value = title;
        reward.ShowForRewardPreviewItem(_rewards);
    }
}
