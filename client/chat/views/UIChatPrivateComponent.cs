using static Tidewarden.Client.MyChatMgr;

namespace Tidewarden.Client;

/// <summary>The list of the private chat that is open.</summary>
public sealed class UIChatPrivateComponent : UIChatComponentBase
{
    private static PersonalChatRecord? Record => MyChatMgr.Instance.GetPersonalChatByUID(UIChatPrivate.ChatingUid);

    protected override bool NeedWait4Rebuild => !MyChatMgr.Instance.IsChatLoginSucc;

    protected override int GetItemPrefabIndex(int index) => MessageAt(index) switch
    {
        null => 0,
        { extralInfo.Type: ExtraChatType.DungeonHelp } message => message.IsOwn ? 3 : 4,
        { extralInfo.Type: ExtraChatType.UnionRecruit } message => message.IsOwn ? 7 : 8,
        var message => PlainPrefabIndex(message),
    };

    protected override void OnRequestItem(VirtualListItem item)
    {
        if (MessageAt(item.Index) is not { } message) return;
        if (message.isSystem)
        {
            item.Node.Require<UIChatSysMsg>().SetMsg(message.msg);
            return;
        }

        SetUserBase(item.Node.Require<UIChatMsgBase>(), message);
        SetContent(item.Node, message, RoomType.Private);
    }

    protected override bool NeedAddItem(NewMsgInfo info) => info is NewPrivateMsgInfo line && line.uid == UIChatPrivate.ChatingUid;

    protected override void RebuildList() => _vlist.Rebuild(Record?.MsgCount ?? 0);

    private static ChatMsg? MessageAt(int index)
    {
        // The record goes with the friendship, while its window still fades out.
        if (Record is not { } record) return null;
        if (index < record.MsgCount) return record.GetMsg(index);
        Debug.LogErrorFormat("读取{0}的第{1}条数据越界", UIChatPrivate.ChatingUid, index);
        return null;
    }

    private static void SetUserBase(UIChatMsgBase row, ChatMsg message)
    {
        PlayerBaseData sender = message.IsOwn ? Global.userData.BaseData : FriendMgr.Instance.GetFriendByUid(message.senderID).BaseData;
        row.Head?.Init(new UserHeadInfo(sender), new CheckIslandInfo(LeaveForIsland, null), GetChatInfo(sender.Uid), UserCardScene.PrivateCaht);
        row.SetUserInfo(sender);
        row.SetUserLocation(message);
        row.HideTag();
    }

    private static void LeaveForIsland()
    {
        UIMyFriends.Hide(true);
        UIManager.Instance.CloseWin(WinID.PrivateChat);
    }
}
