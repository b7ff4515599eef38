namespace Tidewarden.Client;

/// <summary>One step of the invite activity.</summary>
public sealed class InviteActivityItem : Component
{
    private const int NameLength = 4;

    [Bound] private Text _titleText = null!;
    [Bound] private HeadImage _headImage = null!;
    [Bound] private Node _defaultIconGO = null!, _hasGetRewardGO = null!, _noInviteGO = null!;
    [Bound] private Button _getButton = null!;
    [Bound] private List<RewardPreviewItem> _rewardItemList = [];

    private readonly Listeners _listeners = new();
    private InviteStepData? _data;

    public void SetItem(InviteStepData data)
    {
        _data = data;
        data.SetupFriendData(); // the friend table may have come while the row was away
        Refresh();
    }

    protected override void Awake()
    {
        _getButton.Clicked += () =>
        {
            InviteMgr.Instance.GetInviteSuccessReward(_data!, Refresh);
            AudioPlayer.Play("InviteGetReward.mp3");
        };
    }

    protected override void OnEnable()
    {
        _listeners.On(EventNames.FriendListChanged, () =>
        {
            if (_data is { friendData: not null }) SetItem(_data);
        });
    }

    protected override void OnDisable() => _listeners.Clear();

    private void Refresh()
    {
        if (IsDestroyed || _data is null) return;
        FriendData? friend = _data.friendData;
        _titleText.Value = friend is null ? Language.GetText("UI.activities.step", _data.step) : Utils.ShortenNick(friend.Name, NameLength);
        _headImage.Node.SetActive(friend is not null);
        if (friend is not null) _headImage.SetHead(friend.HeadUrl);
        _defaultIconGO.SetActive(friend is null);
        _noInviteGO.SetActive(friend is null);
        _hasGetRewardGO.SetActive(_data.hasGetReward);
        _getButton.Node.SetActive(_data.CanGetReward);
        _data.reward.ShowForRewardPreviewItem(_rewardItemList);
    }
}
