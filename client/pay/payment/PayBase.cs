namespace Tidewarden.Client;

/// <summary>One way of paying. <see cref="PayController"/> keeps one object of each kind for a login.</summary>
public abstract class PayBase
{
    protected const int MaxRetryTimes = 5;

    /// <summary>Null between payments.</summary>
    protected ShopListItem? item;

    protected ReportModules modules = new(ReportPrimaryModuleID.none);
    protected int _disCardId, _lastDiamondNum;
    protected bool _isTryingExtraTimes;

    public PayController.ChannelType ChannelType { get; private set; }

    /// <summary>False after <see cref="OrderExtraHandle"/> when the channel has ended the payment itself.</summary>
    public bool IsReadyToOrder { get; protected set; } = true;

    public void SetChannelType(PayController.ChannelType type) => ChannelType = type;

    public void SetItem(PayController.Param param)
    {
        item = param.item;
        modules = param.modules;
        _disCardId = param.disCardId;
        _isTryingExtraTimes = param.isExtraTimes;
        _lastDiamondNum = param.lastDiamondNum;
    }

    /// <param name="callBack">Hears whether paying may begin.</param>
    public void Order(PayController.Param param, Action<bool> callBack)
    {
        SetItem(param);
        if (item is not null && NeedOrder()) OrderHandle(param, callBack);
        else callBack(item is not null);
    }

    public void Clean()
    {
        item = null;
        _isTryingExtraTimes = false;
        modules = new ReportModules(ReportPrimaryModuleID.none);
        CleanHandle();
        Debug.Log("[pay] The channel is cleaned: ", ChannelType);
    }

    /// <summary>True when the purchase has been started.</summary>
    public abstract bool Pay();

    public virtual bool IsSupportPay() => true;

    public abstract void OnPlatformDelivery(JsonNode? obj);

    /// <summary>A routine that runs before the order.</summary>
    public virtual IEnumerator OrderExtraHandle(PayController.Param param)
    {
        yield break;
    }

    /// <summary>Stops waiting for a gateway's result.</summary>
    public virtual void CleanTimeoutCoroutine()
    {
    }

    protected abstract bool NeedOrder();

    protected abstract void OrderHandle(PayController.Param param, Action<bool> callBack);

    protected abstract void CleanHandle();
}
