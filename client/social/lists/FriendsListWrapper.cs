namespace Tidewarden.Client;

/// <summary>Stands where a window wants the shared list of friends, and makes it at its first use.</summary>
public sealed class FriendsListWrapper : Component
{
    /// <summary>The window's own row, with a <see cref="FriendsListItem"/> on its root.</summary>
    [Bound] public Template itemPrefab = null!;

    public FriendsList FriendsList => field ??= Create();

    public void SetData<T>(IEnumerable<T>? list, bool showInvite) where T : IFriendData
    {
        FriendsList.ShowInvite = showInvite;
        FriendsList.SetData(list);
    }

    public void SetSerachHorizontalPadding(float left, float right) => FriendsList.SetSerachHorizontalPadding(left, right);

    private FriendsList Create()
    {
        FriendsList list = Global.Assets.friendsListPrefab!.Instantiate<FriendsList>(Node);
        list.Initialize(itemPrefab, showInvite: false);
        return list;
    }
}
