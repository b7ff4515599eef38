namespace Tidewarden.Client;

/// <summary>One entry that came unasked, and what its feature does once the player has collected it.</summary>
public sealed class PushRewardInfo(RewardDetailData reward, Action? onShowDone = null)
{
    /// <summary>The item that showed it, from which its icon flies; set when the player collects.</summary>
    public RewardItem? rewardItem;

    private Action? _onShowDone = onShowDone;

    public enum PropFlyDestination { None, MainEntrance, MainMenu, WheelRotate, SceneSubsidyStorage }

    /// <summary>For an entrance, the parameter names its activity.</summary>
    public sealed record PropFlyDestinationInfo(PropFlyDestination Destination, string Param = "");

    public RewardDetailData Reward => reward;

    public PropFlyDestinationInfo FlyDestination { get; set; } = PropertyUtils.GetPropFlyDestination(reward.PropertyKey);

    /// <summary>A card has a window of its own.</summary>
    public bool IsMergeAble => !IsRewardType(PropertyNames.GuardCard);

    public bool IsRewardType(string key) => reward.PropertyKey == key;

    /// <summary>Takes the amounts of an entry of the same type, and its callback in place of this one's.</summary>
    public bool TryMerge(PushRewardInfo other)
    {
        if (!reward.IsSameRewardType(other.Reward) || !reward.Merge(other.Reward)) return false;
        _onShowDone = other._onShowDone;
        return true;
    }

    public void InvokeShowDoneAction() => _onShowDone?.Invoke();
}
