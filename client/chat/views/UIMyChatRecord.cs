namespace Tidewarden.Client;

/// <summary>A private chat in the friends' window. Its list fills it anew, and in the new order, at every private line.</summary>
public sealed class UIMyChatRecord : Component
{
    private const int NameLimit = 6, LineLimit = 13;

    [Bound] private PlayerInfoUI _nick = null!;
    [Bound] private Text _lastMsg = null!;
    [Bound] private Node _notice = null!;

    private PersonalChatRecord? _record;

    public void Init(PersonalChatRecord record)
    {
        _record = record;
        _nick.Init(record.BaseData, NameLimit);
        ChatMsg last = MyChatMgr.Instance.GetLastPersonalMsg(record.Uid);
        _lastMsg.Value = last.IsOwn ? "" : Utils.ShortenNick(last.extralInfo?.Msg ?? last.msg, LineLimit);
        _notice.SetActive(record.hasNew);
    }

    protected override void Awake() => Node.Require<Button>().Clicked += OnBgClick;

    private void OnBgClick()
    {
        MyChatMgr.OpenPrivateChat(_record!.Uid);
        _notice.SetActive(false);
    }
}
