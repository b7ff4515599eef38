namespace Tidewarden.Client;

/// <summary>A plate with its prize.</summary>
public sealed class UIRazurLotteryGridItem : Component
{
    [Bound] private Node _normalGo = null!;
    [Bound] private Node _activeGo = null!;
    [Bound] private RewardPreviewItem _rewardItem = null!;

    private RazurGridItemData? _data;

    public void SetItem(RazurGridItemData data)
    {
        _data = data;
        _rewardItem.SetItem(new RewardDetailData(data.Reward));
    }

    public void SetFocus(bool isLit)
    {
        _activeGo.SetActive(isLit);
        _normalGo.SetActive(!isLit);
    }

    protected override void Awake() => Node.Require<Button>().Clicked += OnClickItem;

    private void OnClickItem()
    {
        if (_data is { IsBigReward: true })
            UIShopItemDesc.Show(_normalGo.Position, Language.GetText("RazurLottery.BigRewardTips"));
    }
}
