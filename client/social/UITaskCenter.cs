namespace Tidewarden.Client;

/// <summary>The window of tasks, invitations and recalls.</summary>
public static class UITaskCenter
{
    public enum TabType { Invite, Recall }

    /// <summary>A routine. Without a parameter the window opens on its default tab.</summary>
    public static IEnumerator Show(TaskCenterOpenParam? openParam = null) => UIManager.Instance.OpenWin(WinID.UITaskCenter, null, openParam);
}

public sealed record TaskCenterOpenParam(UITaskCenter.TabType tabType);
