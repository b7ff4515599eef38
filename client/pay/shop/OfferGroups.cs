namespace Tidewarden.Client;

/// <summary>A group of one product that comes and goes. It keeps its one view, whichever product that shows.</summary>
public abstract class UIShopGroupOfOne : UIShopGroupBase
{
    private GameAssetRequest? _request;

    protected abstract string TemplateName { get; }

    /// <summary>Null while the group is to be hidden.</summary>
    protected abstract ShopListItem? Offer { get; }

    protected override IEnumerator ShowItems()
    {
        if (Offer is not { pid: not "" } item)
        {
            if (_uiItems.Count > 0 && Node.Active)
            {
                PlayFade();
                yield return Wait.Seconds(UIShopItemBase.FadeSeconds);
            }

            SetShown(false);
            yield break;
        }

        Node.SetActive(true);
        ShopItems = [item];
        if (_uiItems is [var view]) view.ShowAgain(item);
        else
        {
            yield return _request ??= Load(TemplateName);
            CreateItems(Node, ShopItems, _request.As<Template>());
        }

        Finish();
    }
}

public sealed class UIShopGroupDailyPackage : UIShopGroupOfOne
{
    protected override string TemplateName => "ShopItemDailyPackage";

    protected override ShopListItem? Offer =>
        ActivityCenterMgr.Instance.GetActDataByID(ActivityName.DailyPackage) is ActDataDailyPackage { IsActive: true } package
        ? ProductMgr.Instance.GetItemByPid(package.Pid)
        : null;

    protected override void OnAwake()
    {
        Listeners.On(EventNames.PayOfficalBack, FreshContents);
        OnActivity(ActivityName.DailyPackage, FreshItems);
    }
}

public sealed class UIShopGroupAchievePackage : UIShopGroupOfOne
{
    protected override string TemplateName => "ShopItemAchievePack";

    protected override ShopListItem? Offer =>
        AchieveGiftBagMgr.Instance is { CanShow: true, Data: var bag } ? ProductMgr.Instance.GetItemByPid(bag.productID) : null;

    protected override void OnAwake()
    {
        Listeners.On(EventNames.PayOfficalBack, FreshContents);
        OnActivity(ActivityName.AchievePackage, FreshItems);
    }
}

/// <summary>The boxes of cards. The group shows once the player collects cards.</summary>
public sealed class UIShopGroupGuardCardBox : UIShopGroupBase
{
    private GameAssetRequest? _request;

    protected override void OnAwake()
    {
        Listeners.On(EventNames.GuardCardDataBack, FreshItems);
        OnActivity(ActivityName.GuardCard, FreshItems);
    }

    protected override IEnumerator ShowItems()
    {
        SetShown(GuardCardMgr.Instance.CanShowEntrance());
        if (!Node.Active) yield break;
        if (_uiItems.Count == 0)
        {
            yield return _request ??= Load("ShopItemGuardCardBox");
            CreateItems(_shopItemParentList[0], ShopItems, _request.As<Template>());
        }

        Finish();
    }
}
