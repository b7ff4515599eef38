namespace Tidewarden.Client;

public abstract class StoreProperty
{
    /// <summary>Called when the good has been bought.</summary>
    /// <param name="data">What the reply has brought.</param>
    public virtual void Use(JsonNode? data)
    {
    }
}

/// <summary>Makes the good of a kind.</summary>
public sealed class UnionStorePropertyProxy : PlainSingleton<UnionStorePropertyProxy>
{
    private const int Tongjiling = 201, TaskRefresh = 220, GuardCardBox = 222;

    public UnionStoreProperty CreateUnionStorePropety(JsonNode? json) => json.GetInt("goodID") switch
    {
        Tongjiling => new UnionStoreProperty_Tongjiling(json),
        TaskRefresh => new UnionStoreProperty_TaskRefresh(json),
        GuardCardBox => new UnionStoreProperty_GuardCardBox(json),
        _ => new UnionStoreProperty_Reward(json),
    };
}

public class UnionStoreProperty_Reward(JsonNode? json) : UnionStoreProperty(json)
{
    public override void Use(JsonNode? data) => RewardMgr.Instance.GetRewardDisplayInfo(data).Bought().Display();
}

/// <summary>Wanted posters.</summary>
public sealed class UnionStoreProperty_Tongjiling(JsonNode? json) : UnionStoreProperty_Reward(json);

/// <summary>Chests, each type with a name of its own.</summary>
public sealed class UnionStoreProperty_GuardCardBox : UnionStoreProperty_Reward
{
    public UnionStoreProperty_GuardCardBox(JsonNode? json) : base(json) => GoodName += $"{RewardData.GetRewardByIndex(0).SubKey}";
}

/// <summary>New tasks for the union, which are on the page of its targets.</summary>
public sealed class UnionStoreProperty_TaskRefresh(JsonNode? json) : UnionStoreProperty(json)
{
    public override void Use(JsonNode? data) => EventCenter.Invoke(EventNames.ToUnionPanel, UIUnionPanel.TargetsTab);
}
