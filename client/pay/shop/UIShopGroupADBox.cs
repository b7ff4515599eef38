namespace Tidewarden.Client;

/// <summary>The boxes that a video opens. They are no products of the catalogue.</summary>
public sealed class UIShopGroupADBox : UIShopGroupBase
{
    private GameAssetRequest? _request;

    public override void PlayDropAinm() => Run(Drop());

    // The boxes may become known after the shop has been built.
    protected override void OnAwake() => Listeners.On(EventNames.OnADBoxFreshed, FreshItems);

    protected override IEnumerator ShowItems()
    {
        Node.SetActive(SceneSubsidyMgr.Instance.IsADBoxOpend && ShopMgr.Instance.ReachADBoxIslandLimit);
        if (Node.Active && _uiItems.Count == 0)
        {
            ShopItems = [.. SceneSubsidyMgr.Instance.ADCFGDict.Keys.Select(id => new ShopListItem { pid = id })];
            yield return _request ??= Load("ShopItemADBox");
            CreateItems(_shopItemParentList[1], ShopItems, _request.As<Template>());
        }

        Finish();
    }

    private IEnumerator Drop()
    {
        yield return Wait.Seconds(0.1f);
        for (int i = 0; i < _uiItems.Count; i++)
        {
            _uiItems[i].PlayDropAnim();
            yield return Wait.Seconds(0.08f);
        }
    }
}
