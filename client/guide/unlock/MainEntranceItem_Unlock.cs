namespace Tidewarden.Client;

/// <summary>The entrance that shows the next function: at rest while it is out of reach, shining once it can be claimed.</summary>
public sealed class MainEntranceItem_Unlock : MainEntranceItem
{
    private const string ANI_SHOW = "show", ANI_IDLE = "idle", ANI_REFRESH = "shuaxin";
    private const float TaskSeconds = 0.5f;

    [Bound] private Button _button = null!;
    [Bound] private ObjectCache _roleAssets = null!;
    [Bound] private Image _icon = null!;
    [Bound] private Animator _ani = null!;
    [Bound] private CanvasGroup _canvasGroup = null!;

    private bool _isPlayAni;
    private GameTask? _task;
    private Routine? _stateChange;

    private static FucUnlockMgr Unlocks => FucUnlockMgr.Instance;

    /// <summary>Called by the refresh animation at the moment when the picture cannot be seen.</summary>
    public void StartChangeIcon() => SetIcon();

    public void OnAniComplete() => _isPlayAni = false;

    protected override void OnItemAwake() => InitUI();

    protected override void OnItemEnable()
    {
        _isPlayAni = false;
        Listeners.On(EventNames.UnlockIconUpdate, OnIconUpdate);
        Listeners.On(EventNames.FucConfigBack, SetContent);
        Listeners.On(EventNames.FucTimeToChangeIcon, OnFucTimeToChangeIcon);
        Listeners.On(GameStateMgr.Instance.UIMainVisible, OnUIPlayVisibleChanged);
        OnUIPlayVisibleChanged(GameStateMgr.Instance.UIMainVisible);
    }

    protected override void OnItemDisable() => _task?.Complete();

    protected override void SetContent()
    {
        if (!Unlocks.IsConfigBack) return;
        if (Unlocks.CurFucUnlockItemData is null)
        {
            ActivityCenterMgr.Instance.SetActivityDoneStatus(ActivityName.Unlock, isDone: true);
            return;
        }

        SetIcon();
        if (_isPlayAni) return;
        _stateChange?.Stop();
        _stateChange = Run(SetAniState());
    }

    private void InitUI() => _button.Clicked += OnClickIcon;

    private void OnClickIcon() => Run(Unlocks.OnUnlockBtnClick());

    private void OnUIPlayVisibleChanged(bool value) => _canvasGroup.Alpha = value ? 1 : 0;

    // A function's own guide brings the refresh as it ends.
    private void OnIconUpdate()
    {
        if (!Unlocks.HasFucInGuideing()) SetContent();
    }

    private void SetIcon()
    {
        if (Unlocks.CurFucUnlockItemData?.Id is not { } id || _roleAssets.GetSprite(id) is not { } picture) return;
        _icon.Sprite = picture;
        _icon.SetNativeSize();
    }

    // The energy's event comes before its new value, so this waits for a frame.
    private IEnumerator SetAniState()
    {
        do yield return null;
        while (!NavigationMgr.Instance.IsOnWheelPage);
        if (_isPlayAni || Unlocks.CurFucUnlockItemData is not { } next) yield break;

        // Until its guide ends, the entrance still shows the function that has just been claimed.
        if (_roleAssets.GetSprite(next.Id!) is { } picture && _icon.Sprite != picture) yield break;
        string state = next.IsReachUnlockCondition() ? ANI_SHOW : ANI_IDLE;
        if (_ani.State != state) _ani.Play(state);
    }

    private void OnFucTimeToChangeIcon()
    {
        if (Unlocks.AllUnlock()) return;
        _task ??= new GameTask(Refresh, TaskPriority.FucUnlockChangeIcon,
            static () => NavigationMgr.Instance.IsOnWheelPage && GameStateMgr.Instance.ContentEnabled);
        _task.Invoke();
    }

    private IEnumerator Refresh()
    {
        _ani.Play(ANI_REFRESH);
        _isPlayAni = true;
        Run(SettleAfterRefresh());
        yield return Wait.Seconds(TaskSeconds);
    }

    private IEnumerator SettleAfterRefresh()
    {
        while (_isPlayAni) yield return null;
        yield return SetAniState();
    }
}
