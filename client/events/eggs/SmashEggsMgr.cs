namespace Tidewarden.Client;

/// <summary>The egg-smashing event.</summary>
public sealed class SmashEggsMgr : ComponentSingleton<SmashEggsMgr>
{
    public void ToSmashEggs() => CoroutineProxy.Start(UIManager.Instance.OpenWin(WinID.UISmashEggs));
}
