namespace Tidewarden.Client;

/// <summary>The gift bags on offer.</summary>
public sealed class GiftBagMgr : ComponentSingleton<GiftBagMgr>
{
    /// <summary>The product that each scene offers now.</summary>
    internal Dictionary<string, GiftBagData> Offers { get; } = [];

    public GiftBagData GetCurGiftBagData(string scene) => Offers.GetValueOrDefault(scene) ?? new GiftBagData("");

    public GiftBagData GetGiftBagData(string pid) => Offers.Values.FirstOrDefault(bag => bag.productID == pid) ?? new GiftBagData("");

    /// <summary>A routine that loads the scene's table and weighs the value by it. No scene has one yet.</summary>
    public IEnumerator CheckSceneGiftBagConfig(string type, object? obj, Action<bool>? callBack)
    {
        callBack?.Invoke(false);
        yield break;
    }

    public IEnumerator ShowGiftBagPanel(GiftBagData data) => UIManager.Instance.OpenWin(WinID.UIGiftBagConfigurableNewNormal, null, data);

    /// <param name="type">"firstPay", "secondPay" or "thirdPay". False unless that bag is on offer.</param>
    public bool TryTriggerTriplePayGiftBag(string type) => TryShow(type);

    public void TryTriggerMultiPayGiftBag() => TryShow("multiPay");

    public void TryTriggerSceneGiftBag(SceneGiftBagParam param)
    {
        bool isOffered = TryShow(param.giftBagType);
        param.callBack?.Invoke(isOffered);
    }

    private bool TryShow(string scene)
    {
        if (!Offers.TryGetValue(scene, out GiftBagData? bag)) return false;
        CoroutineProxy.Start(ShowGiftBagPanel(bag));
        return true;
    }

    /// <summary>Asks for the bag of one scene.</summary>
    public sealed class SceneGiftBagParam(string type, bool showLoading, CameraStatus status)
    {
        public string giftBagType = type;
        public bool showLoading = showLoading;
        public CameraStatus triggleCameraStatus = status;
        public object? obj;

        /// <summary>Hears whether it was offered.</summary>
        public Action<bool>? callBack;
    }
}
