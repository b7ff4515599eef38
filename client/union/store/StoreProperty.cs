namespace Tidewarden.Client;

public abstract class StoreProperty
{
    /// <summary>Called when the good has been bought.</summary>
    /// <param name="data">What the reply has brought.</param>
    public virtual void Use(JsonNode? data)
    {
    }
}

/// <summary>One good of the union's store.</summary>
public abstract class UnionStoreProperty : StoreProperty
{
    protected UnionStoreProperty(JsonNode? json)
    {
        Id = json.GetInt("id");
        GoodName = json.GetString("goodName");
        Level = json.GetInt("level");
        Contribution = json.GetInt("contribution");
        Limit = json.GetInt("limit");
        ExchangedNum = json.GetInt("exchanged");
        RewardData = new RewardData(json.GetJson("rewardList"));
        if (RewardData.RewardCount > 0) RewardData.RewardList[0].SetupSpecialImage(json.GetString("goodID"));
    }

    public int Id { get; }

    /// <summary>The last part of the text key of its name.</summary>
    public string GoodName { get; protected init; }

    /// <summary>The union's level from which it is sold.</summary>
    public int Level { get; }

    /// <summary>The price of one.</summary>
    public int Contribution { get; }

    /// <summary>How many a player can have in a week.</summary>
    public int Limit { get; }

    public int ExchangedNum { get; private set; }

    /// <summary>What one brings.</summary>
    public RewardData RewardData { get; }

    public int LeftNum => Limit - ExchangedNum;

    public bool IsUnLock() => UnionData.Instance.MyData.Level >= Level;

    public bool CanExchange() => ExchangedNum < Limit;

    /// <summary>Whether the player's contribution pays for one.</summary>
    public bool EnoughToExchange() => UnionData.Instance.CurrentContribution >= Contribution;

    public void SetExchanged(int count) => ExchangedNum = count;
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
