namespace Tidewarden.Client;

/// <summary>The packs of carrots.</summary>
[EndsWith(ActivityName.DodivUvozi)]
public sealed class UIRazurLotteryQuickBuyPanel : UIWin
{
    [Bound] private Node _contentTrans = null!;
    [Bound] private Button _closeBtn = null!;
    [Bound] private Template _quickBuyItemPrefab = null!;
    [Bound] private Node _channelSelectGroupTrans = null!;

    private LocalPayManager.CreateStatus _createStatus;

    protected override void OnAwake()
    {
        _closeBtn.Clicked += CloseWithoutParam;
        foreach (string pid in RazurLotteryMgr.Instance.Data.RazurLotteryPidList)
            _quickBuyItemPrefab.Instantiate<UIRazurLotteryQuickBuyItem>(_contentTrans).SetItem(ProductMgr.Instance.GetItemByPid(pid));
        if (_createStatus == LocalPayManager.CreateStatus.NotCreated)
            CoroutineProxy.Start(UIPayChannelPullUpGroup.Show(_channelSelectGroupTrans, "", status => _createStatus = status));
    }

    protected override void OnWinEnable()
    {
        Listeners.On<ShopListItem>(EventNames.PaySuccessBeforeShowReward, OnPaySuccess);
        Listeners.On<ShopListItem>(EventNames.TradeSuccessBeforeShowReward, OnPaySuccess);
    }

    protected override void OnOpen(object? openParams) => Layout.RebuildNow(_contentTrans);

    private void OnPaySuccess(ShopListItem item)
    {
        if (item.buyType is ShopType.RazurLotteryCash or ShopType.RazurLotteryDiamond) Close();
    }
}
