namespace Tidewarden.Client;

/// <summary>Deals items out of a box into the slots of a layout. Its owner recycles the pool, which stops what is still in the air.</summary>
public class RewardFlyToPosHandler
{
    protected const float DealGap = 0.5f;

    private const float FlySeconds = 0.6f, PopSeconds = 0.2f, SettleSeconds = 0.02f, PopExcess = 0.3f;

    protected readonly UIGuardCardItemPos _pos;

    private readonly Node _itemBeginPosTrans, _rewardParentTrans;
    private readonly ObjectPool _rewardItemPool;

    public RewardFlyToPosHandler(Node itemBeginPosTrans, Node rewardParentTrans, UIGuardCardItemPos pos, ObjectPool rewardItemPool)
    {
        _itemBeginPosTrans = itemBeginPosTrans;
        _rewardParentTrans = rewardParentTrans;
        _pos = pos;
        _rewardItemPool = rewardItemPool;
        rewardItemPool.OnRecycle += Tween.StopAll;
    }

    /// <summary>A routine that ends as the last item leaves the box.</summary>
    public IEnumerator DisplayReward(List<RewardDetailData> entries, Action<Node>? onEachItemFlyDone)
    {
        for (int i = 0; i < entries.Count; i++)
        {
            if (i > 0) yield return Wait.Seconds(DealGap);
            CoroutineProxy.Start(PlayRewardItemFly(TakeItem(entries[i]), _pos.GetTarTrans(entries.Count, i), onEachItemFlyDone));
        }
    }

    /// <summary>A routine. An item that is taken away before it arrives is not reported.</summary>
    public IEnumerator PlayRewardItemFly(Node item, Node slot, Action<Node>? onEachItemFlyDone)
    {
        item.LocalScale = Vector3.Zero;
        CoroutineProxy.Start(PlayRewardItemScale(item, slot));
        yield return item.MoveLocalTo(slot.LocalPosition, FlySeconds).OnComplete(() => onEachItemFlyDone?.Invoke(item));
    }

    public IEnumerator PlayRewardItemScale(Node item, Node slot)
    {
        Vector3 scale = slot.LocalScale;
        yield return item.ScaleTo(new Vector3(scale.X + PopExcess, scale.Y + PopExcess, 1), PopSeconds)
            .OnComplete(() => item.ScaleTo(scale, SettleSeconds));
    }

    /// <summary>An item that shows the entry, in the box's mouth.</summary>
    protected Node TakeItem(RewardDetailData entry)
    {
        Node item = _rewardItemPool.Retrive();
        item.SetParent(_rewardParentTrans);
        item.Position = _itemBeginPosTrans.Position;
        item.GetBelow<RewardPreviewItem>()?.SetItem(entry);
        item.GetBelow<RewardCardBack>()?.Show(entry, alwaysNamed: true);
        return item;
    }
}
