namespace Tidewarden.Client;

/// <summary>Coins, energy, props or diamonds. Each product names its template, and the items of one template stand together.</summary>
public sealed class UIShopGroupNormal : UIShopGroupBase
{
    private LocalPayManager.CreateStatus _selectorStatus;

    protected override void OnAwake()
    {
        Listeners.On(EventNames.PayOfficalBack, FreshContents);
        Listeners.On(EventNames.LocalPaymentCfgBack, ShowChannelSelector);
    }

    protected override IEnumerator ShowItems()
    {
        List<Template> templates = [];
        while (_uiItems.Count == 0)
        {
            GameAssetRequest request = Load($"ShopItem{templates.Count}");
            yield return request;
            if (request.As<Template>() is not { } template) break;
            templates.Add(template);
        }

        for (int kind = 0; kind < templates.Count; kind++)
            CreateItems(_shopItemParentList.ElementAtOrDefault(kind) ?? Node, ShopItems.FindAll(item => item.BgType == kind), templates[kind]);
        ShowChannelSelector();
        Finish();
    }

    private void ShowChannelSelector()
    {
        if (Type != ShopGroupType.Diamond || _selectorStatus != LocalPayManager.CreateStatus.NotCreated) return;
        Start(UIPayChannelGroup.Show(Node, 1, status =>
        {
            _selectorStatus = status;
            if (status == LocalPayManager.CreateStatus.Created) FreshShopPosition();
        }));
    }
}
