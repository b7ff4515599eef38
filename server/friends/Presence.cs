namespace Tidewarden.Server;

/// <summary>Who is online, as their friends see it: a real player while the push socket is open, a made-up one during a visit.</summary>
internal sealed class Presence : Feature, IListener<PresenceChanged>
{
    public bool IsOnline(Player player) => player.IsMadeUp ? player.State<PresenceState>().LeavesAt > Clock.Now : Pushes.IsOnline(player.Uid);

    public long LastSeen(Player player) => Math.Min(Clock.Now, Math.Max(player.SignedInAt, player.State<PresenceState>().LeavesAt));

    public void On(PresenceChanged news)
    {
        if (Players.Find(news.Uid) is not { } player) return;
        if (!news.IsOnline) player.State<PresenceState>().LeavesAt = Clock.Now;
        TellFriends(player, news.IsOnline);
    }

    private void TellFriends(Player player, bool isOnline)
    {
        foreach (int friend in player.Friends.Keys)
            Pushes.Send(friend, new { msgType = "online", uid = player.Uid, type = isOnline ? "login" : "logout" });
    }

    [Saved("presence")]
    private sealed class PresenceState
    {
        /// <summary>When the last visit ended, or will.</summary>
        public long LeavesAt { get; set; }
    }
}
