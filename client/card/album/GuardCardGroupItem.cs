namespace Tidewarden.Client;

/// <summary>The tile of a group, which opens its cards.</summary>
public sealed class GuardCardGroupItem : Component
{
    public const float ItemHeight = 216;

    [Bound] private Node _lockedContent = null!, _lockedMask = null!, _notice = null!, _exchangeIcon = null!, _completeLabel = null!;
    [Bound] private Node _progress = null!;
    [Bound] private Button _unlockedContent = null!;
    [Bound] private UICdnImage _icon = null!;
    [Bound] private Image _progressFill = null!;
    [Bound] private Text _nameText = null!, _lockedTip = null!, _progressText = null!;

    private readonly Listeners _listeners = new();
    private GuardCardGroupData? _group;
    private GuardCardItemShowMode _mode;

    private bool NeedShowLockedMask => _group is { IsUnlock: false } && _mode == GuardCardItemShowMode.UseUniversalCardSeletion;

    public void SetItem(GuardCardGroupData group, GuardCardItemShowMode mode)
    {
        _group = group;
        _mode = mode;
        Node.SetActive(true);
        Refresh();
    }

    public void HideItem()
    {
        _group = null;
        Node.SetActive(false);
    }

    protected override void Awake()
    {
        _unlockedContent.Clicked += () =>
        {
            if (_group is { } group)
                CoroutineProxy.Start(UIGuardCardGroup.Show(new UIGuardCardGroup.OpenParam(group, _mode)));
        };
    }

    protected override void OnEnable()
    {
        Refresh();
        _listeners.On(EventNames.NewIsland, () =>
        {
            if (_group?.UnlockIslandId == Global.islandData.islandId) Refresh();
        });
        _listeners.On(EventNames.GuardCardNumChange, Refresh);
        _listeners.On<GuardCardGroupData>(EventNames.GuardCardRefreshGroupNewStatus, group =>
        {
            if (group.Id == _group?.Id) SetNotice(group);
        });
        _listeners.On<GuardCardItemShowMode>(EventNames.OnChangeGuardCardShowMode, mode =>
        {
            _mode = mode;
            Refresh();
        });
    }

    protected override void OnDisable() => _listeners.Clear();

    private void Refresh()
    {
        if (_group is not { } group) return;
        _completeLabel.SetActive(group.IsComplete());
        _progress.SetActive(!group.IsComplete());
        _progressText.Value = group.GetProgressText();
        _progressFill.Fill = group.GetProgressValue();
        _unlockedContent.Node.SetActive(group.IsUnlock);
        _lockedContent.SetActive(!group.IsUnlock);
        _lockedMask.SetActive(NeedShowLockedMask);
        if (group.IsUnlock)
        {
            GuardCardMgr.Instance.SetGroupIcon(_icon, group);
            _nameText.Value = group.Name;
        }
        else
        {
            _lockedTip.Value = Language.GetText("GuardCard.Tips.UnlockIsland", group.UnlockIslandId);
        }

        _exchangeIcon.SetActive(group.HasGoldExchangeCard() && !NeedShowLockedMask);
        SetNotice(group);
        SetGuideTarget(group);
    }

    private void SetNotice(GuardCardGroupData group) => _notice.SetActive(group.IsUnlock && group.HasAnyNewCard() && !group.HasGoldExchangeCard());

    private void SetGuideTarget(GuardCardGroupData group)
    {
        if (group.GetHasOwnCardNum() == 0 || !group.IsUnlock || GuideMgr.Instance.IsGuideFinish(GuideID.GuardCard)
            || GuideMgr.Instance.IsContainTargetKey(GuideTargetID.GuardCardFirstGroup)) return;
        GuideMgr.Instance.SetTarget(GuideTargetID.GuardCardFirstGroup, Node);
    }
}
