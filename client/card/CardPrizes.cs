using pb;

namespace Tidewarden.Client;

/// <summary>A complete group, and what follows its animation.</summary>
public sealed record GuardCardRewardAnimatData(GuardCardGroupData GuardCardGroupData, Action? AnimatFinishCallback);

/// <summary>Claims the prizes of complete groups one at a time, and the upgrade of a complete sea.</summary>
internal sealed class CardPrizes(GuardCardMgr cards)
{
    private const int UpgradePriority = 100;

    public IEnumerator Claim()
    {
        int groupId = cards.GetCanGetRewardGroupId();

        // The logout closes windows too, and nobody would see the prize.
        if (groupId < 0 || Global.gameStatus == GameStatus.Login) yield break;

        HTTPOperation request = HTTP.Submit(URLs.GetGuardCardCompleteReward, new Form { ["groupId"] = groupId });
        yield return GameStateUtils.ActiveLoadingUntil(request);
        if (request.GetProtoData() is not GuardCardCompleteRsp reply)
        {
            NetUtils.BadNetwork();
            yield break;
        }

        // Another claim was faster: there is nothing more to show, and no reason to complain.
        if (reply.Ret == (int)ZALT_ERR.EGuardCardHadComplete) cards.NoteRewarded(groupId);
        else if (reply.Ret != 0) ErrorCodeHelper.ProcessErrorCodeGenerally(reply.Ret);
        else Present(groupId, reply.Data);
    }

    public void AskForUpgrade()
    {
        HTTP.Submit(URLs.GuardCardRequestUpgradeInfo, null, (_, reply) =>
        {
            if (reply is not GuardCardUpgradeInfoRsp { Ret: 0 } upgrade) return;
            var reward = new RewardData(upgrade.Rewards?.Reward);
            if (reward.RewardList.Sum(static entry => entry.minNum) < 1 && upgrade.Cards.Count == 0) return;
            new GameTask(() => UIGuardCardUpgrade.Show(reward, [.. upgrade.Cards]), UpgradePriority, CanShow).Invoke();
        });

        bool CanShow() => cards.IsDataBack && TaskPredicate.IsQuiet();
    }

    public IEnumerator ClaimUpgrade()
    {
        HTTPOperation request = HTTP.Submit(URLs.GuardCardGetUpgradeReward, processErrorCodeByDefault: true);
        yield return GameStateUtils.ActiveLoadingUntil(request);
        UIManager.Instance.CloseAllWinNotBottom();
        if (request.GetProtoData() is GuardCardUpgradeRewardRsp { Ret: 0 } reply)
            yield return RewardMgr.Instance.GetRewardDisplayInfo(reply.Data).Display().WaitForComplete();
    }

    private void Present(int groupId, CommonRewardData reward)
    {
        TrackerReportMgr.Instance.ReportCompleteGuardCard(groupId);
        cards.NoteRewarded(groupId);
        GuardCardGroupData group = cards.cardGroupDataDict[groupId];
        group.SetHasCheckNew();
        EventCenter.Invoke(EventNames.GuardCardRefreshGroupNewStatus, group);
        new GameTask(() => PlayGroupCompleteReward(groupId, reward), static () => !UIGuardCardMain.IsInUseUniversalCard).Invoke();
    }

    private void PlayGroupCompleteReward(int groupId, CommonRewardData data)
    {
        GuardCardGroupData group = cards.cardGroupDataDict[groupId];
        bool isShown = false;
        CoroutineProxy.Start(Play());

        IEnumerator Play()
        {
            // One set after the other: a second opening would take the window from the first.
            while (UIManager.Instance.IsWinOpened(WinID.UIGuardCardGroupRewardAnimat)) yield return null;
            var animation = new GuardCardRewardAnimatData(group, ShowReward);
            yield return UIManager.Instance.OpenWin(WinID.UIGuardCardGroupRewardAnimat, _ => ShowReward(), animation);
            if (!UIManager.Instance.IsWinOpened(WinID.UIGuardCardGroupRewardAnimat)) ShowReward();
        }

        // Once, also when the animation was cut short.
        void ShowReward()
        {
            if (isShown) return;
            isShown = true;
            RewardMgr.Instance.GetRewardDisplayInfo(data)
                .SetBottomText(Language.GetText("GuardCard.Collection.Title"))
                .SetExtraTopTag("GuardCard/GuardCardCompleteTips", tag => FillTag(tag, group))
                .SetCompleteCallback(() => CoroutineProxy.Start(Claim()))
                .Display();
        }
    }

    private static void FillTag(Node tag, GuardCardGroupData group)
    {
        tag.Require<GuardCardCompleteTips>().SetContent(group);
        tag.SetActive(false);
        CoroutineProxy.Start(TakeOverFromIcon(tag));
    }

    // The group's icon stays until the reward window shows what stands around its cards.
    private static IEnumerator TakeOverFromIcon(Node tag)
    {
        while (tag.Alive() is { Parent.ActiveInTree: false }) yield return null;
        if (tag.IsDestroyed) yield break;
        tag.SetActive(true);
        UIManager.Instance.GetWinInstance<UIGuardCardGroupRewardAnimat>(WinID.UIGuardCardGroupRewardAnimat)?.HideIcon();
    }
}
