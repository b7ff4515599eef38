namespace Tidewarden.Client;

/// <summary>The gift bags on offer.</summary>
public sealed class GiftBagMgr : ComponentSingleton<GiftBagMgr>
{
    /// <summary>The product that each scene offers now.</summary>
    internal Dictionary<string, GiftBagData> Offers { get; } = [];

    public GiftBagData GetCurGiftBagData(string scene) => Offers.GetValueOrDefault(scene) ?? new GiftBagData("");

    public IEnumerator ShowGiftBagPanel(GiftBagData data) => UIManager.Instance.OpenWin(WinID.UIGiftBagConfigurableNewNormal, null, data);

    /// <param name="type">"firstPay", "secondPay" or "thirdPay". Nothing happens unless that bag is on offer.</param>
    public void TryTriggerTriplePayGiftBag(string type) => TryShow(type);

    public void TryTriggerMultiPayGiftBag() => TryShow("multiPay");

    private void TryShow(string scene)
    {
        if (Offers.TryGetValue(scene, out GiftBagData? bag)) CoroutineProxy.Start(ShowGiftBagPanel(bag));
    }
}

public sealed record GiftBagData(string productID, string Type = "", string giftId = "", int ModelID = 0);
