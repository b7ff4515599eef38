namespace Tidewarden.Client;

/// <summary>The jumps to the chat and the announcements.</summary>
internal static class ChatJumps
{
    [Jump(JumpType.WorldChat)]
    private static IEnumerator ToWorldChat() => JumpInfoHelper.Open(WinID.ChatCenter);

    [Jump(JumpType.NoticeBoard)]
    private static IEnumerator ToNoticeBoard() => JumpInfoHelper.Open(WinID.UINoticeBoard);

    [Jump(JumpType.BulletinPicture)]
    private static IEnumerator ToBulletinPicture()
    {
        if (ActivityCenterMgr.Instance.IsActivityShow(BulletinPictureMgr.ActivityId))
            BulletinPictureMgr.Instance.OnClickEntrance();
        yield return null;
    }
}
