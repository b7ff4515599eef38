namespace Tidewarden.Client;

/// <summary>Quiet messages to friends of the platform. A callback is called once, however it ends.</summary>
public sealed class QuietMgr : PlainSingleton<QuietMgr>
{
    public void SendQuiet(
        ShareType type, IEnumerable<FriendData> friends, PlatformSocialCallback? callback, bool showGeneralTips, ShareActive activeType)
    {
        if (Global.IsHideShareEntry) callback?.Invoke(new PlatformSocialResult(PlatformSocialResultFlag.Fail));
        else PlatformSocialMgr.Instance.SendQuiet(new QuietMessageParam(type, activeType, callback, friends, showGeneralTips));
    }

    /// <summary>Lets the player choose the recipients. A picker that is closed without any counts as cancelled.</summary>
    public void ShowQuietFriendList(QuietMessageParam param, IReadOnlyList<FriendData> friends, string title, string bottomTips)
    {
        var offer = new UIQuietMessageListPanelData(param.Type, title, bottomTips, friends);
        if (Global.IsHideShareEntry) param.QuietResultCallback?.Invoke(new PlatformSocialResult(PlatformSocialResultFlag.Fail));
        else CoroutineProxy.Start(UIManager.Instance.OpenWin(WinID.UIQuietMessageListPanel, chosen => OnPicked(param, chosen), offer));
    }

    private static void OnPicked(QuietMessageParam param, object? message)
    {
        if (message is not IReadOnlyList<FriendData> { Count: > 0 } chosen)
        {
            param.QuietResultCallback?.Invoke(new PlatformSocialResult(PlatformSocialResultFlag.Cancel));
            return;
        }

        param.SetupFriendList(chosen);
        PlatformSocialMgr.Instance.SendQuiet(param);
    }
}

public sealed record UIQuietMessageListPanelData(ShareType Type, string Title, string Tips, IReadOnlyList<FriendData> Friends);
