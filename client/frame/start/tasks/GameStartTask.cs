namespace Tidewarden.Client;

/// <summary>Lines up all that greets the player. The tasks share one priority, so they come in their order, each when its condition holds.</summary>
public static class GameStartTask
{
    /// <summary>The screen is free, the list of activities has come, and the wheel page is in front.</summary>
    public static bool IsReadyForOffers =>
        GameStateMgr.Instance.ContentEnabled.Value && ActivityCenterMgr.Instance.IsDataBack && NavigationMgr.Instance.IsOnWheelPage;

    /// <summary>A routine. Whoever begins in the novice guide is greeted by nothing else.</summary>
    [OnLogin(LoginStep.StartTasks)]
    public static IEnumerator Start(JsonNode? data)
    {
        bool isNovice = Global.userData.IsOnNoviceGuide;
        yield return Wait.While(() => isNovice ? Global.userData.IsOnNoviceGuide : GuideMgr.Instance.IsGuideing);
        yield return DeepLinkMgr.Instance.CheckDeepLink();
        if (isNovice) yield break;

        // Each in a routine of its own, so that one that fails does not take the later ones with it.
        foreach (FeatureHook<StartTaskAttribute> hook in FeatureHook<StartTaskAttribute>.All.OrderBy(hook => hook.Mark.Step))
        {
            Routine step = CoroutineProxy.Start(Take(hook, data));
            yield return step;
            if (step.Stopped) yield break;
        }
    }

    /// <summary>Queues a routine that has the screen to itself until it ends, however it ends.</summary>
    public static void Queue(Func<IEnumerator> work, Func<bool>? condition = null)
    {
        var task = new GameTask(null, TaskPriority.GameStart, condition);
        task.Action = () =>
        {
            Routine routine = CoroutineProxy.Start(work());
            routine.Finally(() =>
            {
                // Stopped is the logout, in which the next task must not start.
                if (!routine.Stopped) task.Complete();
            });
        };
        task.Invoke();
    }

    /// <summary>Queues something that is only set off: the queue goes on as soon as no pop-up is in its way.</summary>
    public static void QueueCall(Action call, Func<bool>? condition = null)
    {
        Queue(Steps, condition);

        IEnumerator Steps()
        {
            call();
            yield break;
        }
    }

    /// <summary>Queues a window, until it closes.</summary>
    public static void QueueWindow(WinID id, object? openParams = null, Func<bool>? condition = null)
    {
        var task = new GameTask(null, TaskPriority.GameStart, condition);
        task.Action = () => CoroutineProxy.Start(UIManager.Instance.OpenWin(id, _ => task.Complete(), openParams));
        task.Invoke();
    }

    private static IEnumerator Take(FeatureHook<StartTaskAttribute> hook, JsonNode? data)
    {
        if (hook.Call(data) is { } steps) yield return steps;
    }
}
