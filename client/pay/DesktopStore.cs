namespace Tidewarden.Client;

/// <summary>A purchase that the store has been paid for.</summary>
/// <param name="Token">Names it when it is consumed.</param>
public sealed record StorePurchase(string ProductId, string Token, string Receipt, string Signature)
{
    public override string ToString() => $"A purchase of {ProductId}";
}

/// <summary>What the game asks the store to sell. An iPhone names only the product.</summary>
public sealed record StoreOrder(string ProductId, string OrderId = "", string Uid = "", string Channel = "", string ProductType = "");

/// <summary>The store behind the billing calls of both bridges. So far it has nothing to sell.</summary>
public sealed class DesktopStore : PlainSingleton<DesktopStore>
{
    /// <summary>The "ret" of a purchase result on both platforms.</summary>
    public const int Cancelled = 2;

    /// <summary>0 when billing works.</summary>
    public int SupportCode { get; set; }

    /// <summary>By product id.</summary>
    public Dictionary<string, string> PriceTexts { get; } = [];

    /// <summary>Paid, and not consumed yet.</summary>
    public List<StorePurchase> Unfinished { get; } = [];

    /// <summary>The prices of those of the products that it sells, as a JSON array with the platform's keys.</summary>
    public string Describe(string joinedIds, string idKey, string priceKey) => new JsonArray(
        [.. joinedIds.Split(',').Where(PriceTexts.ContainsKey).Select(id => new JsonObject { [idKey] = id, [priceKey] = PriceTexts[id] })])
        .ToJsonString();

    /// <summary>The answer is null when the player backed out.</summary>
    public void Buy(StoreOrder order, Action<StorePurchase?> answer) => DesktopPhone.Later(() => answer(null));

    public void Consume(string token) => Unfinished.RemoveAll(purchase => purchase.Token == token);
}
