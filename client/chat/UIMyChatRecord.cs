namespace Tidewarden.Client;

/// <summary>A private chat in the friends' window.</summary>
public sealed class UIMyChatRecord : Component
{
    [Bound] private PlayerInfoUI _nick = null!;
    [Bound] private Text _lastMsg = null!;
    [Bound] private Node _notice = null!;

    private PersonalChatRecord? _record;

    public void Init(PersonalChatRecord record)
    {
        _record = record;
        _nick.Init(record.BaseData, 6);
        _lastMsg.Value = record.LastMessage;
        _notice.SetActive(record.hasNew);
    }

    protected override void Awake() => Node.Require<Button>().Clicked += () =>
    {
        _notice.SetActive(_record!.hasNew = false);
        MyChatMgr.OpenPrivateChat(_record.BaseData.Uid);
    };
}
