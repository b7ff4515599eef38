namespace Tidewarden.Client;

/// <summary>Deals won cards out of a box, face down, and turns each over where it lands.</summary>
public sealed class RewardFlyToPosHandler_GuardCard(
    Node itemBeginPosTrans, Node rewardParentTrans, UIGuardCardItemPos pos, ObjectPool rewardItemPool, MainResourceBar resourceBar)
    : RewardFlyToPosHandler(itemBeginPosTrans, rewardParentTrans, pos, rewardItemPool)
{
    /// <summary>A routine that ends before the last card has turned.</summary>
    /// <param name="onCardAppear">Told how many cards have left the box.</param>
    public IEnumerator DisplayGuardCard(List<RewardDetailData> guardCardList, Action<int>? onCardAppear, Action? onDisplayDone)
    {
        int turned = 0;
        for (int i = 0; i < guardCardList.Count; i++)
        {
            Node card = TakeItem(guardCardList[i]);
            onCardAppear?.Invoke(i + 1);
            CoroutineProxy.Start(PlayRewardItemFly(card, _pos.GetTarTrans(guardCardList.Count, i), _ => resourceBar.Run(Turn(card))));
            yield return Wait.Seconds(DealGap);
        }

        IEnumerator Turn(Node card)
        {
            yield return card.Require<ClipPlayer>().Play();
            if (++turned < guardCardList.Count) yield break;
            resourceBar.SetStar();
            onDisplayDone?.Invoke();
        }
    }
}
