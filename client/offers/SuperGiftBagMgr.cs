namespace Tidewarden.Client;

/// <summary>The big offer of the day.</summary>
public sealed class SuperGiftBagMgr : ComponentSingleton<SuperGiftBagMgr>
{
    /// <summary>By itself it shows only while there is an offer, and the server makes none.</summary>
    public void TryShow(bool isAuto)
    {
        if (!isAuto) CoroutineProxy.Start(UIManager.Instance.OpenWin(WinID.UIGiftBagConfigurableNewSpecial));
    }

    [StartTask(StartStep.SuperGiftBag)]
    private static void AutoShowSuperGiftBag() => GameStartTask.QueueCall(() => Instance.TryShow(isAuto: true), () => GameStartTask.IsReadyForOffers);
}
