namespace Tidewarden.Client;

/// <summary>One help card. Its face is filled only after the pick, which decides what it shows.</summary>
public sealed class FriendHelpCardItem : Component, IPointerClickHandler
{
    private const float HideSeconds = 0.1f;

    [Bound] private int _index;
    [Bound] private Animator _animator = null!;
    [Bound] private Button3D _button = null!;
    [Bound] private Vector3 _size;
    [Bound] private Text _title = null!, _tip0 = null!, _tip1 = null!;
    [Bound] private Image _icon = null!, _ground = null!;
    [Bound] private Node _showEffect = null!, _hideEffect = null!, _rareMark = null!;

    /// <summary>Behind the picture, for each type from 1.</summary>
    [Bound] private Sprite[] _grounds = [];

    private readonly Listeners _listeners = new();

    public void SetupUI()
    {
        int type = FriendHelpMgr.Instance.GetTypeInList(_index);
        _title.Value = Language.GetText("WheelHelp.Card.title." + type);
        _tip0.Value = Language.GetText("WheelHelp.Card.tip0." + type);
        _tip1.Value = Language.GetText("WheelHelp.Card.tip1." + type);
        _ground.Sprite = _grounds.ElementAtOrDefault(type - 1);
        _icon.Sprite = FriendHelpAction.Instance.GetSpriteByType(type);
        _icon.Enabled = _icon.Sprite is not null;
        _icon.SetNativeSize();
        _rareMark.SetActive((FriendHelpType)type is FriendHelpType.Minishield or FriendHelpType.Repair);
    }

    public void EnableClick(bool enable)
    {
        _button.OnClick -= OnSelect;
        if (enable) _button.OnClick += OnSelect;
    }

    public void OnSelect()
    {
        GuideMgr.Instance.SetTarget(GuideTargetID.HelpCardMiddle, _button.Node, GuideTargetType.Scene);
        EventCenter.Invoke(EventNames.SelectWheelHelpCard, _index);
    }

    /// <summary>Lets the pointer reach the card. The guide points at the first card, unless another is picked.</summary>
    public void SetCollider()
    {
        _button.Node.GetOrAdd<PointerBox>().Size = _size;
        if (_index != 0) return;
        GuideMgr.Instance.SetTarget(GuideTargetID.HelpCard, _button.Node, GuideTargetType.Scene);
        GuideMgr.Instance.SetTarget(GuideTargetID.HelpCardMiddle, _button.Node, GuideTargetType.Scene);
    }

    public void SetAni(FriendHelpActionStage stage)
    {
        PauseAni(false);
        _animator.SetTrigger(stage.ToString());
    }

    public void PlayEff(FriendHelpActionStage stage) => _showEffect.SetActive(stage == FriendHelpActionStage.rotate);

    public void PauseAni(bool pause) => _animator.Speed = pause ? 0 : 1;

    /// <summary>It vanishes in a puff, which stays behind.</summary>
    public void Hide()
    {
        _hideEffect.SetParent(Node.Parent, keepWorldPlace: true);
        _hideEffect.SetActive(true);
        After(HideSeconds, () => Node.SetActive(false));
    }

    public void OnPointerClick(PointerEvent pointer) => _button.HandleClick();

    protected override void OnEnable() => _listeners.Once(EventNames.SelectWheelHelpCard, () => EnableClick(false));

    protected override void OnDisable() => _listeners.Clear();
}
