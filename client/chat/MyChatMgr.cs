namespace Tidewarden.Client;

/// <summary>The chat.</summary>
public sealed class MyChatMgr : ComponentSingleton<MyChatMgr>
{
    public const int MostSpeakerTips = 3;

    public enum RoomType { None, Private, Global, Union, Dragon }

    /// <summary>The player wants the bar with the latest message on the wheel's page.</summary>
    public bool CanShowChatTip
    {
        get => Prefs.GetInt(ChatTipKey, 1) == 1;
        set => Prefs.SetInt(ChatTipKey, value ? 1 : 0);
    }

    public bool IsUnionChatOpen { get; internal set; }

    /// <summary>The messages of this login, the oldest first.</summary>
    public List<pb.ChatMsg> Received { get; } = [];

    /// <summary>The latest first. They last until the logout.</summary>
    public List<PersonalChatRecord> PersonalChatList { get; } = [];

    public int PersonalChatCount => PersonalChatList.Count;

    public bool HasNewChat => PersonalChatList.Exists(static chat => chat.hasNew);

    /// <summary>There is no socket to wait for yet.</summary>
    public bool IsChatLoginSucc => true;

    /// <summary>How often this player has seen the tip about loudspeakers.</summary>
    public int SpeakerTipCount
    {
        get => Prefs.GetInt(SpeakerTipKey);
        set => Prefs.SetInt(SpeakerTipKey, value);
    }

    public bool CanShowSpeakerTip => SpeakerTipCount < MostSpeakerTips;

    private static string ChatTipKey => StringUtils.Format(PrefsKeys.ChatTipActive, Global.userData.uid);

    private static string SpeakerTipKey => StringUtils.Format(PrefsKeys.SpeakerTip, Global.userData.uid);

    /// <summary>True for female.</summary>
    public bool Sex { get; set; } = true;

    public string GetRoomId(RoomType type) => type.ToString();

    public void OnRecvMessage(pb.ChatMsg message) => Received.Add(message);

    public static void OpenPrivateChat(int uid)
    {
        CoroutineProxy.Start(UIManager.Instance.OpenWin(WinID.PrivateChat, null, uid));
        EventCenter.Invoke(EventNames.OpenPrivateChat, uid);
    }

    /// <summary>As if that player had written it. Only private chats are kept so far.</summary>
    public void InsertMessage(RoomType type, string text, PlayerBaseData sender)
    {
        if (type != RoomType.Private) return;
        bool isFirst = PersonalChatList.RemoveAll(chat => chat.BaseData.Uid == sender.Uid) == 0;
        PersonalChatList.Insert(0, new PersonalChatRecord(sender) { LastMessage = text, hasNew = true });
        EventCenter.Invoke(EventNames.ChatNewMsg, new NewPrivateMsgInfo(sender.Uid, isFirst));
    }

    /// <summary>Drops the chats with players who are no longer friends.</summary>
    public void CleanSomeMsgRecord() => PersonalChatList.RemoveAll(static chat => !FriendMgr.Instance.HasFriendExceptUnion(chat.BaseData.Uid));

    public void Init(JsonNode? chat) => Sex = chat.GetString("sex") != "m";
}
