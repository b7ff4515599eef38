namespace Tidewarden.Client;

/// <summary>One head of a cluster.</summary>
public sealed class UIMapAerialViewFriendHeadIconItem : Component
{
    [Bound] private HeadImage? _headImage = null;
    [Bound] private Button _buttonToTriggerEvent = null!;

    private int _index;
    private string? _currentHeadUrl;

    /// <summary>Gets the head's index.</summary>
    public Action<int>? OnButtonClick { get; set; }

    public void SetIndex(int index) => _index = index;

    public void RefreshData(FriendData? friendData)
    {
        if (friendData is not null && friendData.HeadUrl != _currentHeadUrl) _headImage?.SetHead(_currentHeadUrl = friendData.HeadUrl);
    }

    protected override void Awake() => _buttonToTriggerEvent.Clicked += () => OnButtonClick?.Invoke(_index);
}
