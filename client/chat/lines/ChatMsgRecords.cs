namespace Tidewarden.Client;

/// <summary>The lines of one chat, the oldest first. A line of the server is taken once.</summary>
public class ChatMsgRecords<T> where T : ChatMsg, new()
{
    private readonly List<T> _msgs = new(MyChatMgr.PERSONAL_CHAT_LIMIT);
    private readonly HashSet<ulong> _msgIds = new(MyChatMgr.PERSONAL_CHAT_LIMIT);

    /// <summary>The partner of a private chat.</summary>
    public PlayerBaseData BaseData { get; set; } = new();

    public int Uid => BaseData.Uid;

    public int MsgCount => _msgs.Count;

    public IReadOnlyList<T> GetAllMsgs() => _msgs;

    public bool AddNewMsg(T message)
    {
        if (message.MsgID != 0 && !_msgIds.Add(message.MsgID)) return false;
        _msgs.Add(message);
        return true;
    }

    /// <summary>An empty one outside the list.</summary>
    public T GetMsg(int index) => index >= 0 && index < MsgCount ? _msgs[index] : new T();

    public void RemoveAt(int index) => RemoveRange(index, 1);

    public void RemoveRange(int index, int count)
    {
        count = Math.Min(count, MsgCount - index);
        if (index < 0 || count <= 0) return;
        for (int i = index; i < index + count; i++) _msgIds.Remove(_msgs[i].MsgID);
        _msgs.RemoveRange(index, count);
    }

    /// <summary>Keeps the newest.</summary>
    public void CleanByLimit(int limit) => RemoveRange(0, MsgCount - limit);

    public void CleanUpMsg() => CleanByLimit(0);
}

public sealed class ChatRoomInfo : ChatMsgRecords<RoomChatMsg>
{
    public bool isJoinSucc;

    public ChatRoomInfo(string baseId) => ChangeRoom(baseId);

    /// <summary>With the game server's prefix.</summary>
    public string RoomId { get; private set; } = "";

    public void ChangeRoom(string baseId)
    {
        RoomId = Utils.GetMD5RoomId(baseId);
        isJoinSucc = false;
    }

    public bool MatchRoomId(string id) => RoomId == id || RoomId == Utils.GetMD5RoomId(id);

    /// <summary>An empty one when there is none.</summary>
    public RoomChatMsg GetLastMsg(bool onlyNormalMsg)
    {
        int index = MsgCount - 1;
        while (onlyNormalMsg && index >= 0 && !GetMsg(index).IsNormal) index--;
        return GetMsg(index);
    }
}

/// <summary>The private chat with one friend.</summary>
public sealed class PersonalChatRecord : ChatMsgRecords<ChatMsg>
{
    /// <summary>It has a line that the player has not seen.</summary>
    public bool hasNew;

    public PersonalChatRecord(PlayerBaseData partner) => BaseData = partner;

    public void RefreshByNewMsg(ChatMsg message)
    {
        if (message.IsOwn) return;
        BaseData.RefreshSubscription(message.SenderBaseData.IsInSubscription);
        hasNew = message.senderID != UIChatPrivate.ChatingUid;
    }

    public void RefreshByFriendData(FriendData friend) => BaseData = friend.BaseData;
}
