namespace Tidewarden.Client;

/// <summary>What answers behind <see cref="AndroidNative"/> on a desktop. A test derives from it to play another phone.</summary>
public class DesktopActivity
{
    /// <summary>Only the social app counts as there: signing in by account has a stand-in.</summary>
    public virtual bool isAppInstalled(string packageName) => packageName == Utils.FBAppName;

    public virtual bool isNotificationEnabled() => true;

    public virtual void copyTextToClipboard(string text) => Device.Clipboard = text;

    public virtual string getTextFromClipboard() => Device.Clipboard;

    /// <summary>There is no share sheet: the text goes to the clipboard, ready to be pasted anywhere.</summary>
    public virtual void LaunchNativeShare(string text)
    {
        Device.Clipboard = text;
        CoroutineProxy.StartWithoutStop(Utils.DelayInvoke(() => AndroidNative.OnLaunchNativeShareComplete("0"), 0));
    }

    public virtual void OnExitGame() => Application.Quit();
}
