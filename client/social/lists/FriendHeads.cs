namespace Tidewarden.Client;

internal static class FriendHeads
{
    /// <summary>Lets the head open a player's card. Around a visit to their island the list's window is closed, and opened again.</summary>
    /// <param name="chat">What the card's chat button does; null for none.</param>
    public static void InitForFriends(
        this HeadClickUtils head, PlayerBaseData player, UserCardScene scene, Action close, Func<IEnumerator> reopen, Action? chat = null)
    {
        var visit = new CheckIslandInfo(close, () =>
        {
            CoroutineProxy.Start(Global.Camera!.Play(CameraStatus.Main));
            CoroutineProxy.Start(reopen());
        });
        head.Init(new UserHeadInfo(player), visit, chat is null ? null : new HeadClickInfo(Language.GetText("UI.HeadOption.chat"), chat), scene);
    }
}
