namespace Tidewarden.Client;

/// <summary>The gift bags on offer.</summary>
public sealed class GiftBagMgr : ComponentSingleton<GiftBagMgr>
{
    /// <summary>The product that each scene offers now.</summary>
    internal Dictionary<string, GiftBagData> Offers { get; } = [];

    public GiftBagData GetCurGiftBagData(string scene) => Offers.GetValueOrDefault(scene) ?? new GiftBagData("");

    public IEnumerator ShowGiftBagPanel(GiftBagData data) => UIManager.Instance.OpenWin(WinID.UIGiftBagConfigurableNewNormal, null, data);

    /// <param name="type">"firstPay", "secondPay" or "thirdPay". False unless that bag is on offer.</param>
    public bool TryTriggerTriplePayGiftBag(string type) => TryShow(type);

    public void TryTriggerMultiPayGiftBag() => TryShow("multiPay");

    private bool TryShow(string scene)
    {
        if (!Offers.TryGetValue(scene, out GiftBagData? bag)) return false;
        CoroutineProxy.Start(ShowGiftBagPanel(bag));
        return true;
    }
}

public sealed record GiftBagData(string productID, string Type = "", string giftId = "", int ModelID = 0);
