namespace Tidewarden.Client;

/// <summary>The big pack offer.</summary>
public sealed class BigPackMgr : ComponentSingleton<BigPackMgr>
{
    public void Enter() => CoroutineProxy.Start(UIManager.Instance.OpenWin(WinID.UIBigPack));

    [StartTask(StartStep.BigPack)]
    private static void AutoShow()
    {
        if (ActivityCenterMgr.Instance.IsActivityShow(ActivityName.BigPack)) GameStartTask.QueueWindow(WinID.UIBigPack);
    }
}
