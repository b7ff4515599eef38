namespace Tidewarden.Client;

/// <summary>A player's row in the leaderboard.</summary>
public sealed class LeaderboardListItem : Component
{
    private const int NameLength = 4;

    private static readonly UserCardScene[] Scenes = [UserCardScene.WorldRank, UserCardScene.CountryRank, UserCardScene.Rank];

    [Bound] private RankBadge _rank = null!;
    [Bound] private PlayerInfoUI _nickText = null!;
    [Bound] private Text _valueText = null!, _unionNameText = null!;
    [Bound] private Image _unionFlagImage = null!, _ground = null!;
    [Bound] private Sprite _ownGround = null!, _othersGround = null!;
    [Bound] private Node _union = null!;
    [Bound] private HeadClickUtils _headClick = null!;

    private int _tabIndex;

    public UserCardScene GetAddFriendScene() => Scenes[_tabIndex];

    public void SetContent(LeaderboardItemData? data, int tabIndex)
    {
        _tabIndex = tabIndex;
        if (data?.BaseData is not { } player) return;
        _ground.Sprite = player.Uid == Global.userData.uid ? _ownGround : _othersGround;
        _rank.Show(data.rank);
        _nickText.Init(player, NameLength);
        _valueText.Size = player.StarNum < 1000 ? 29 : 24;
        _headClick.InitForFriends(player, GetAddFriendScene(), () => UIManager.Instance.CloseWin(WinID.LeaderboardPanel),
            () => UIManager.Instance.OpenWin(WinID.LeaderboardPanel, null, tabIndex), () => MyChatMgr.OpenPrivateChat(player.Uid));

        _union.SetActive(data.familyName != "");
        _unionNameText.Value = data.familyName;
        _unionFlagImage.Sprite = Global.GetUnionFlag(data.familyIcon);
        Layout.RebuildNow(Node);
    }
}
