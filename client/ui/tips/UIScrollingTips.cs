namespace Tidewarden.Client;

/// <summary>A short stack of messages: a new one pushes the older ones up, and each goes after a while. A subclass says how that looks.</summary>
public class UIScrollingTips : Component
{
    // The newest first.
    private readonly List<UIScrollingTipsItem> _showingItemList = [];
    private int _itemMaxCount;
    private float _itemLiveTime, _itemLineHeiht;
    private Node _itemTemplete = null!;
    private ObjectPool? _itemObjPool;

    /// <summary>The tips are copies of the sample, and appear at the origin of its parent.</summary>
    public void Initialize(int itemMaxCount, Node itemTemplete, float itemLiveTime, float itemLineHeiht)
    {
        _itemMaxCount = itemMaxCount;
        _itemTemplete = itemTemplete;
        _itemLiveTime = itemLiveTime;
        _itemLineHeiht = itemLineHeiht;
        itemTemplete.SetActive(false);
        _itemObjPool = new ObjectPool(itemTemplete, 2 * itemMaxCount, autoRecycle: false);
    }

    /// <summary>Shows nothing before <see cref="Initialize"/>, nor after its end.</summary>
    public void ShowTips(object tipsParam)
    {
        if (_itemObjPool is null) return;
        foreach ((int k, UIScrollingTipsItem older) in _showingItemList.ToArray().Index())
            MoveUp(older, k >= _itemMaxCount - 1, _itemLineHeiht * (k + 1));

        Node row = _itemObjPool.Retrive();
        row.SetParent(_itemTemplete.Parent);
        row.LocalPosition = Vector3.Zero;
        row.LocalRotation = Quaternion.Identity;
        row.LocalScale = Vector3.One;
        InitializeItem(row, tipsParam);
        var item = new UIScrollingTipsItem(row);
        _showingItemList.Insert(0, item);
        row.SetActive(true);
        DisplayNewItem(item);
        // Not a routine of this component: a tip must also run out while its window is hidden.
        item.DelayHideCoroutine = CoroutineProxy.Start(HideLater(item));
    }

    public void RecycleItem(UIScrollingTipsItem item)
    {
        StopItemDelayHideCoroutine(item);
        item.KillAllTween();
        _showingItemList.Remove(item);
        _itemObjPool?.Recycle(item.ItemInstance);
        item.ItemInstance = null;
    }

    public static void StopItemDelayHideCoroutine(UIScrollingTipsItem item)
    {
        item.DelayHideCoroutine?.Stop();
        item.DelayHideCoroutine = null;
    }

    protected virtual void DisplayNewItem(UIScrollingTipsItem item) { }

    protected virtual void HideItemOnTimeOut(UIScrollingTipsItem itemObj, Action<UIScrollingTipsItem>? onDisappearComplete) { }

    protected virtual void DisplayItemMoveUp(
        UIScrollingTipsItem item, bool shouldDisappear, float destanation, Action<UIScrollingTipsItem>? onDisappearComplete) { }

    protected virtual void InitializeItem(Node itemObj, object tipsParam) { }

    protected virtual void MoveUp(UIScrollingTipsItem item, bool shouldDisappear, float destanation)
    {
        if (shouldDisappear) StopItemDelayHideCoroutine(item);
        DisplayItemMoveUp(item, shouldDisappear, destanation, RecycleItem);
    }

    protected override void OnDestroy()
    {
        foreach (UIScrollingTipsItem item in _showingItemList)
        {
            StopItemDelayHideCoroutine(item);
            item.KillAllTween();
            item.ItemInstance?.Destroy();
        }

        _showingItemList.Clear();
        _itemObjPool?.Destroy();
        _itemObjPool = null;
    }

    private IEnumerator HideLater(UIScrollingTipsItem item)
    {
        yield return Wait.Seconds(_itemLiveTime);
        item.DelayHideCoroutine = null;
        HideItemOnTimeOut(item, RecycleItem);
    }
}

/// <summary>One tip of the stack, with all that moves it.</summary>
public sealed class UIScrollingTipsItem(Node instance)
{
    private readonly List<Tween> _playingTweens = [];

    /// <summary>Null once it is recycled.</summary>
    public Node? ItemInstance { get; internal set; } = instance;

    public Routine? DelayHideCoroutine { get; internal set; }

    public void AddTween(Tween tween) => _playingTweens.Add(tween);

    public void KillAllTween()
    {
        foreach (Tween tween in _playingTweens) tween.Stop();
        _playingTweens.Clear();
    }
}
