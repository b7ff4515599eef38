namespace Tidewarden.Client;

/// <summary>Asks for a share in return for an offer's reward.</summary>
public sealed class SocialShareMgr : ComponentSingleton<SocialShareMgr>
{
    private SceneSubsidyData? _sceneData;
    private Action<bool, bool>? _shareCallBack;

    public bool IsShareEnable(ShareType type) => !Global.IsAppVerify && !Global.IsHideShareEntry
        && PlatformSocialMgr.Instance.GetShareSwitchConfig(type).IsShareEnable(ShareWay.Either);

    /// <param name="callback">Told whether the share was cancelled, and whether it succeeded.</param>
    public void Show(SceneSubsidyData data, Action<bool, bool>? callback, bool isAuto)
    {
        _shareCallBack = callback;
        if (!IsShareEnable(data.GetShareType()))
        {
            Debug.LogWarning("[SocialShareMgr] No enable to show SocialShare");
            callback?.Invoke(true, false);
            return;
        }

        _sceneData = data;
        var info = new SocailShareShowInfo(data, isAuto ? ShareOpenType.Auto : ShareOpenType.Initiative);
        UIManager.Open(WinID.UISocialShare, info, OnWindowClosed);
    }

    internal void OnShareResult(PlatformSocialResult? result)
    {
        SceneSubsidyData? shared = _sceneData; // the callback may begin the next offer
        _shareCallBack?.Invoke(result?.Flag == PlatformSocialResultFlag.Cancel, result is { IsSucc: true });
        if (result is { IsSucc: true } && shared is not null)
            CoroutineProxy.Start(SceneSubsidyMgr.Instance.GetReward(shared, isShowLoading: true));
    }

    private void OnWindowClosed(object? message)
    {
        if (message is ShareParam param) PlatformSocialMgr.Instance.Share(param);
        else _shareCallBack?.Invoke(true, false);
    }
}
