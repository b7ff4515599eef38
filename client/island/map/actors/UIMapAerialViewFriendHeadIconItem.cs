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
        if (friendData is null || _headImage is null || friendData.HeadUrl == _currentHeadUrl) return;
        _currentHeadUrl = friendData.HeadUrl;
        _headImage.SetHead(_currentHeadUrl);
    }

    protected override void Awake() => _buttonToTriggerEvent.Clicked += () => OnButtonClick?.Invoke(_index);
}
