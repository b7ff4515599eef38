using static Tidewarden.Client.PropFlyDestinationAnchor;
using static Tidewarden.Client.PushRewardInfo;

namespace Tidewarden.Client;

/// <summary>
/// Shows a prize that was put aside, once rewards may be shown, and drops it into its chest. After a long auto play the last one stands for
/// all.
/// </summary>
internal static class StoredPrizeFlight
{
    private const string TaskName = "StoredPrizeFlight";
    private const float LongestAppearance = 2;

    public static void Queue()
    {
        if (!TaskManager.Instance.IsTaskInvoke(TaskName))
            new GameTask(Show, TaskPriority.GetPushReward, RewardMgr.PushRewardShowPredicate) { TaskName = TaskName }.Invoke();
    }

    private static IEnumerator Show()
    {
        if (SceneSubsidyMgr.Instance.LastStoredPrize is not { } prize) yield break;

        // Only now may the chest appear; without a film to open it, it does not.
        EventCenter.Invoke(EventNames.RefreshSceneSubsidyStatus);
        if (!SceneSubsidyMgr.Instance.IsEnableAdTrigger("") || Global.Canvas is not { } canvas) yield break;

        Node node = Global.Assets.PropImageItemPool.Retrive();
        try
        {
            node.SetParent(canvas.DynamicContent1.Node);
            node.SetBranchLayer(canvas.DynamicContent1.Node.Layer);
            node.LocalPosition = new Vector3(0, -60, 0); // the amount that was won stands above
            bool hasAppeared = false, hasArrived = false;
            var item = node.Require<SimplePropImageItem>();
            item.SetContent(prize, showLight: true, () => hasAppeared = true);
            node.Restart();
            for (float until = Time.Now + LongestAppearance; !hasAppeared && Time.Now < until;) yield return null;

            var chest = new PropFlyDestinationInfo(PropFlyDestination.SceneSubsidyStorage);
            EventCenter.Invoke(EventNames.SpriteFly, new PropFlyParam(node.Find("Icon")!, chest, () => hasArrived = true));
            node.SetActive(false);
            for (float until = Time.Now + LongestAppearance; !hasArrived && Time.Now < until;) yield return null;
        }
        finally
        {
            if (!node.IsDestroyed) Global.Assets.PropImageItemPool.Recycle(node);
        }
    }
}
