namespace Tidewarden.Client;

/// <summary>One post in the crew's window.</summary>
public sealed class RecruitmentItem : Component
{
    [Bound] private Node _emptyBG = null!, _filledBG = null!;
    [Bound] private Text _nameText = null!, _skillText = null!, _statusText = null!;
    [Bound] private Image _icon = null!;
    [Bound] private HeadImage _head = null!;
    [Bound] private Button _checkButton = null!;

    private RecruitCardData? _slot;

    public void Init(RecruitCardData slot, Sprite? icon)
    {
        _slot = slot;
        slot.RefreshFriend();
        _emptyBG.SetActive(!slot.IsFilled);
        _filledBG.SetActive(slot.IsFilled);
        _nameText.Value = slot.RecruitNameDesc;
        _skillText.Value = slot.RecruitEarningsDesc;
        _icon.Sprite = icon;
        _icon.Enabled = icon is not null;
        _icon.Alpha = slot.IsFilled ? 1 : 0.55f;
        _checkButton.Node.SetActive(slot.IsFilled);
        if (!slot.IsFilled) return;
        _statusText.Value = Language.GetText("UI.Recruitment.CheckBtn");
        _head.SetHead(slot.FriendHeadUrl);
    }

    protected override void Awake()
    {
        _icon.Enabled = false;
        _checkButton.Clicked += () => UIManager.Open(WinID.UIRecruitmentCard, _slot);
    }
}
