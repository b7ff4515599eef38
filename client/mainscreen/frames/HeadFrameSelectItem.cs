namespace Tidewarden.Client;

/// <summary>One frame of the picker.</summary>
public sealed class HeadFrameSelectItem : Component
{
    [Bound] private Node _selectedFlagGO = null!, _lockedFlagGO = null!, _usingFlagGO = null!, _newFlagGO = null!;
    [Bound] private Image _frameImage = null!;
    [Bound] private HeadImage _headImage = null!;

    private HeadFrameData? _data;
    private bool _isSelect;

    public void SetItem(HeadFrameData data, bool isSelect)
    {
        _data = data;
        _isSelect = isSelect;
        Node.Name = $"{data.Id}";
        _selectedFlagGO.SetActive(isSelect);
        _lockedFlagGO.SetActive(data.IsLocked);
        _usingFlagGO.SetActive(data.IsUsing);
        _newFlagGO.SetActive(UserCardMgr.Instance.IsHeadFrameNew(data.Id));
        _headImage.SetHead(Global.userData.BaseData.HeadUrl);
        UserCardMgr.SetHeadFrameSprite(data.Id, _frameImage);
    }

    protected override void Awake() => Node.Require<Button>().Clicked += OnClick;

    private void OnClick()
    {
        if (_data is null) return;
        if (UserCardMgr.Instance.IsHeadFrameNew(_data.Id)) UserCardMgr.Instance.OnCheckNewHeadFrame(_data.Id);
        _newFlagGO.SetActive(false);
        if (!_isSelect) EventCenter.Invoke(EventNames.OnSelectHeadFrame, _data.Id);
    }
}
