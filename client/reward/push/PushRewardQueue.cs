namespace Tidewarden.Client;

/// <summary>The groups of pushed rewards that wait for a quiet moment. A group takes more entries until its turn has come.</summary>
internal sealed class PushRewardQueue
{
    private readonly List<PushRewardShowParam> _groups = [];

    public void Add(PushRewardInfo info)
    {
        if (_groups.Exists(waiting => waiting.TryMerge(info))) return;
        var group = new PushRewardShowParam(info);
        group.task = new GameTask(() => Start(group), TaskPriority.GetPushReward, RewardMgr.PushRewardShowPredicate);
        _groups.Add(group);
        group.task.Invoke();
    }

    private static IEnumerator Show(PushRewardShowParam group)
    {
        bool isCard = group.IsContainsReward(PropertyNames.GuardCard);
        yield return isCard
            ? UIGuardCardGainCard.Show(new GainGuardCardShowParam(group.rewardList[0].Reward, group.task))
            : UIGainPushReward.Show(group, null);
        if (UIManager.Instance.IsWinOpened(isCard ? WinID.UIGuardCardGainCard : WinID.UIGainPushReward)) yield break;

        // No window will end the task.
        if (!isCard) group.Collect();
        group.task?.Complete();
    }

    private void Start(PushRewardShowParam group) => GameStateUtils.DisableInputUntil(ShowAfterThisFrame(group));

    // The entries of one message arrive one by one, and the first may start the task at once.
    private IEnumerator ShowAfterThisFrame(PushRewardShowParam group)
    {
        yield return null;
        _groups.Remove(group);
        yield return Show(group);
    }
}
