namespace Tidewarden.Client;

/// <summary>The rare prizes run past without end: the item that has left at the front comes in again behind.</summary>
public sealed class UIConsumeRewardMover : Component
{
    private const float speed = 50, itemWidth = 112;

    [Bound] private List<RewardPreviewItem> _itemList = [];

    private int _initedNum;
    private bool _inited;

    public void Clean()
    {
        _inited = false;
        for (int i = 0; i < _itemList.Count; i++)
        {
            _itemList[i].Node.Rect!.AnchoredPosition = new Vector2(itemWidth * i, 0);
            _itemList[i].HideItem();
        }
    }

    public void Init()
    {
        _itemList.ForEach(SetItem);
        _inited = ConsumeMgr.Instance.RareRewardsCount > 0;
    }

    protected override void Update()
    {
        if (!_inited) return;
        for (int i = 0; i < _itemList.Count; i++)
            _itemList[i].Node.Rect!.AnchoredPosition -= new Vector2(speed * Time.Delta, 0);
        RewardPreviewItem first = _itemList[0];
        if (first.Node.Rect!.AnchoredPosition.X > -itemWidth) return;
        SetItem(first);
        first.Node.Rect!.AnchoredPosition = new Vector2(_itemList[^1].Node.Rect!.AnchoredPosition.X + itemWidth, 0);
        _itemList.RemoveAt(0);
        _itemList.Add(first);
    }

    private void SetItem(RewardPreviewItem item)
    {
        int count = ConsumeMgr.Instance.RareRewardsCount;
        if (count > 0) _initedNum %= count;
        item.SetItem(ConsumeMgr.Instance.GetRareReward(_initedNum));
        _initedNum++;
    }
}
