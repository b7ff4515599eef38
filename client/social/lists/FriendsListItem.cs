namespace Tidewarden.Client;

/// <summary>The base of a feature's rows in a <see cref="FriendsList"/>.</summary>
public class FriendsListItem : Component
{
    private const int UnionNameLength = 6;

    [Bound] public PlayerInfoUI nick = null!;

    protected IFriendData? _data;

    private static PlayerInfoUI.PlayerInfoUIParam Nobody => new(new PlayerBaseData(), 1);

    public virtual void SetData(IFriendData? data)
    {
        _data = data;
        nick.Init(data is null ? Nobody : GetNickData());
    }

    /// <summary>A feature's row answers with its friend's profile, and the length that it has room for.</summary>
    public virtual PlayerInfoUI.PlayerInfoUIParam GetNickData() => Nobody;

    /// <summary>Shows the friend's union in these, or hides them.</summary>
    public void SetUnion(Node unionObject, Text unionName, Image unionFlag)
    {
        FriendData? member = _data?.FriendData is { familyName.Length: > 0 } friend ? friend : null;
        unionObject.SetActive(member is not null);
        if (member is null) return;
        unionName.Value = Utils.ShortenNick(member.familyName, UnionNameLength);
        unionFlag.Sprite = Global.GetUnionFlag(member.familyIcon);
    }
}
