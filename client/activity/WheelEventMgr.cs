namespace Tidewarden.Client;

/// <summary>Events played on the wheel.</summary>
public sealed class WheelEventMgr : ComponentSingleton<WheelEventMgr>
{
    /// <summary>Null until it has been downloaded.</summary>
    public Sprite? EntranceIconSprite => null;

    public bool IsScoreConfigOnline(WheelEventScoreID id) => false;

    public bool HasStoredVIPReward() => GetStoredVIPReward() is not null;

    /// <summary>What the running event keeps for the player until they subscribe.</summary>
    public RewardData? GetStoredVIPReward() => null;

    /// <summary>As hours, minutes and seconds; empty while no event runs.</summary>
    public string GetRemainTime() => "";
}

/// <summary>What the event gives points for.</summary>
public enum WheelEventScoreID { WheelHelp = 5 }
