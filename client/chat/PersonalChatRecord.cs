namespace Tidewarden.Client;

/// <summary>The private chat with one friend. So far only its last line is kept.</summary>
public sealed class PersonalChatRecord(PlayerBaseData partner)
{
    public PlayerBaseData BaseData => partner;

    public string LastMessage { get; set; } = "";

    /// <summary>The player has not seen it.</summary>
    public bool hasNew { get; set; }
}

/// <summary>The argument of <see cref="EventNames.ChatNewMsg"/> for a private chat.</summary>
public sealed record NewPrivateMsgInfo(int uid, bool isNewFriendRecord);
