namespace Tidewarden.Client;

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
