namespace Tidewarden.Client;

/// <summary>The store behind the Android bridge.</summary>
public sealed class PayGoogle : PayOfficialBase
{
    public override bool IsSupportPay() => AndroidNative.IsSupported;

    public override string PidFromPlatformDelivery(JsonNode? record) => record.GetString("sku");

    protected override void PayHandle(ShopListItem product)
    {
        AndroidNative.PayGoogle(new Dictionary<string, string>
        {
            ["orderId"] = jsonOrder.GetString("orderId"),
            ["sku"] = product.pid,
            ["productType"] = product.TransactionType,
        });
    }

    protected override Form GetServerDeliveryForm(JsonNode? record) =>
        new() { ["receipt"] = record.GetString("originalJson"), ["signature"] = record.GetString("signature") };

    protected override bool IsPlatformDeliverySucc(JsonNode? record) => record.GetString("originalJson") != "" && record.GetString("signature") != "";

    protected override void OnServerDeliverySucc(JsonNode? record) => AndroidNative.FinishTransaction(record.GetString("token"));
}

/// <summary>The store behind the iOS bridge.</summary>
public sealed class PayIOS : PayOfficialBase
{
    public override string PidFromPlatformDelivery(JsonNode? record) => record.GetString("productId");

    protected override void PayHandle(ShopListItem product) => IOSNative.Buy(product.pid);

    protected override Form GetServerDeliveryForm(JsonNode? record) => new() { ["receipt"] = record.GetString("Receipt") };

    protected override bool IsPlatformDeliverySucc(JsonNode? record) => record.GetString("Receipt") != "";

    protected override void OnServerDeliverySucc(JsonNode? record) => IOSNative.FinishTransaction(record.GetString("key"));
}

/// <summary>Where there is neither bridge: every payment fails as it begins. A desktop pays as Android does.</summary>
public sealed class PayEditor : PayOfficialBase
{
    public override bool IsSupportPay() => false;

    public override string PidFromPlatformDelivery(JsonNode? record) => throw new NotImplementedException();

    protected override void PayHandle(ShopListItem product) => throw new NotImplementedException();

    protected override Form GetServerDeliveryForm(JsonNode? record) => throw new NotImplementedException();

    protected override bool IsPlatformDeliverySucc(JsonNode? record) => throw new NotImplementedException();

    protected override void OnServerDeliverySucc(JsonNode? record) => throw new NotImplementedException();
}
