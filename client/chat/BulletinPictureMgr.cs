namespace Tidewarden.Client;

/// <summary>Picture bulletins.</summary>
public sealed class BulletinPictureMgr : ComponentSingleton<BulletinPictureMgr>
{
    public const string ActivityId = ActivityName.BulletinPicture;

    public void OnClickEntrance() => CoroutineProxy.Start(UIManager.Instance.OpenWin(WinID.UIBulletins));

    [StartTask(StartStep.Bulletins)]
    private static void AutoPopBulletins()
    {
        if (ActivityCenterMgr.Instance.IsActivityShow(ActivityId)) GameStartTask.QueueWindow(WinID.UIBulletins);
    }
}
