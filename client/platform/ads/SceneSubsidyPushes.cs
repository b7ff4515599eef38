namespace Tidewarden.Client;

/// <summary>The server proposes video offers.</summary>
internal static class SceneSubsidyPushes
{
    [Push("adsTopic")]
    private static void OnSceneSubsidyTrigger(JsonObject push)
    {
        SceneSubsidyMgr offers = SceneSubsidyMgr.Instance;
        foreach (string scene in push.GetJson("data").GetArray("scenes").Select(entry => entry.GetString("name")))
        {
            string taskName = GameTaskNames.SubsidySceneTriggle + scene;
            if (TaskManager.Instance.IsTaskInvoke(taskName) || !offers.IsTriggerAble(scene)) continue;
            if (offers.IsStorageType(scene))
            {
                offers.Trigger(scene, null, true, "");
                continue;
            }

            var task = new GameTask(null, TaskPriority.GetPushReward, RewardMgr.PushRewardShowPredicate) { TaskName = taskName };
            task.Action = () => offers.Trigger(scene, (_, _) => task.Complete(), true, "");
            task.Invoke();
        }
    }
}
