namespace Tidewarden.Client;

public enum GuidePropertyType { None, Force, Optional }

/// <summary>
/// One guide: its life, and the steps from which <see cref="MainGuide"/> is written. A step that returns an <see cref="IEnumerator"/> is
/// yielded; the others act at once. A dialog id of 0 shows no dialog.
/// </summary>
public abstract class GuideBase
{
    /// <summary>For so long a target that is waited on may be out of reach before the guide gives up.</summary>
    private const float LostTargetSeconds = 3;

    /// <summary>The screen is blocked while the guide waits for a target, which may never come.</summary>
    private const float TargetLimitSeconds = 10;
    private const float SwipeDialogSeconds = 2, VoiceDelay = 0.3f;

    private Node? _fingerTarget;
    private Button? _curButton;
    private Button3D? _curButton3D;
    private GuideTargetID _guideTargetId;
    private bool _isClick, _isLoadUI;
    private double _targetSeenAt;

    private protected GuideBase(GuideID type, GuidePropertyType proType)
    {
        (Type, ProType) = (type, proType);
        Init();
    }

    public GuideID Type { get; }

    public GuidePropertyType ProType { get; }

    /// <summary>Its exit has finished.</summary>
    public bool IsCompleted { get; set; }

    /// <summary>It has asked to end, which it does within two frames.</summary>
    public bool IsExiting { get; private set; }

    /// <summary>The player could not or would not do what it asks. It still points, and the screen is theirs.</summary>
    public bool HasLetGo { get; private protected set; }

    /// <summary>Emptied when it ends.</summary>
    protected Listeners Listeners { get; } = new();

    /// <summary>The overlay is there, and the exit has not begun its work.</summary>
    protected bool IsStarted => _isLoadUI;

    private static GuideMgr Mgr => GuideMgr.Instance;

    /// <summary>Only the first call counts. In the tutorial it runs <see cref="OnGuideExit"/>, and the guide stays.</summary>
    public virtual void Exit()
    {
        if (IsExiting || IsCompleted) return;
        IsExiting = !Global.userData.IsOnNoviceGuide;
        if (Debug.enabled) Debug.Log("GuideBase Exit:", Type);
        Log.Guard(OnGuideExit);

        // Not on the manager, which stops the guide's own steps.
        if (IsExiting) CoroutineProxy.Start(ExitIEnumerator());
    }

    internal static void GiveScreenBack()
    {
        GameStateMgr.Instance?.CameraSwipEnabled.SetValue(true, GameStateChannel.Guide);
        GameStateMgr.Instance?.WheelButonEnabled.SetValue(true, GameStateChannel.Guide);
        UIInform.CanShow = true;
    }

    /// <summary>So that what a guide adds to <see cref="Exit"/> is done once too.</summary>
    internal void ExitOnce()
    {
        if (!IsExiting && !IsCompleted) Exit();
    }

    internal IEnumerator StartGuide()
    {
        Init();
        yield return Start();
        if (UIGuide.Instance is null)
        {
            OnStepsFailed();
            yield break;
        }

        yield return MainGuide();
        if (ProType == GuidePropertyType.Force) ExitOnce();
    }

    /// <summary>A step has thrown, or the overlay did not load: the player must get the screen back.</summary>
    internal virtual void OnStepsFailed() => ExitOnce();

    internal virtual void Tick()
    {
        if (!IsExiting) Update();
    }

    internal void Complete()
    {
        if (IsCompleted) return;
        IsCompleted = true;
        Listeners.Clear();
        if (Debug.enabled) Debug.Log("Exit Guide :", Type);
        OnExitDone();
    }

    /// <summary>In every frame until it exits.</summary>
    protected internal virtual void Update() { }

    protected internal virtual void OnGuideExit() { }

    /// <summary>It is no longer the current guide, and the next may have begun.</summary>
    protected internal virtual void OnExitDone() { }

    /// <summary>As it is made, and again as it starts.</summary>
    protected virtual void Init() { }

    protected virtual IEnumerator Start()
    {
        if (Debug.enabled) Debug.Log("Start Guide :", Type);
        yield return UIGuide.Initialize();
        _isLoadUI = true;
        yield return WaitForWheelPlayFinish();
    }

    protected virtual IEnumerator MainGuide()
    {
        yield return null;
    }

    protected virtual void InvokeGuideStepFinishCondition(GuideTargetID targetId) { }

    protected static void ShowDialog(int dialogId)
    {
        if (dialogId > 0 && GuideConfig.Instance.GetDialogConfigItem(dialogId) is { } item) UIGuide.Instance?.ShowDialogSyn(item);
    }

    protected static void HideDialog() => UIGuide.Instance?.HideDialog();

    protected static void ShowMask(GuideTargetID key, bool animation) => UIGuide.Instance?.ShowMask(animation, key);

    /// <summary>It is no longer seen, and still blocks the pointer.</summary>
    protected static void HideMask() => UIGuide.Instance?.HideMask(false);

    /// <summary>Switched off, the mask blocks nothing.</summary>
    protected static void SetMaskActive(bool isShow) => UIGuide.Instance?.SetMaskActive(isShow);

    /// <summary>A second hole, above that of the next finger.</summary>
    protected static void ShowTopMask(GuideTargetID key) => UIGuide.Instance?.ShowTopMask(key);

    protected static void HideTopMask() => UIGuide.Instance?.HideTopMask();

    protected static void ShowWheelSectorMask() => UIGuide.Instance?.ShowWheelSectorMask();

    protected static void HideWheelSectorMask() => UIGuide.Instance?.HideWheelSectorMask();

    protected static void HideFinger() => UIGuide.Instance?.HideFinger();

    protected static void HideSwipe() => UIGuide.Instance?.HideSwipe();

    protected static void HideDrag() => UIGuide.Instance?.HideDrag();

    protected static void ShowSlidingAround(Vector2 start, Vector2 end, bool isLeft, float delay, float nextDelay) =>
        UIGuide.Instance?.ShowSlidingAround(start, end, isLeft, delay, nextDelay);

    protected static void PlayAudio(string name) => GuideAudioPlayer.Instance.PlayAudio(name, VoiceDelay);

    /// <summary>Like all steps that show a finger, it ends the guide when the target is not registered.</summary>
    protected void ShowFingerOutMaskSyn(GuideTargetID fingerKey, string audioName = "")
    {
        if (HasTargetOrExit(fingerKey)) UIGuide.Instance?.ShowFingerSyn(fingerKey, 0);
    }

    protected void ShowLongPressWithMask(GuideTargetID fingerKey, GuideTargetID maskKey, string audioName = "", int dialogId = 0)
    {
        if (!HasTargetOrExit(fingerKey)) return;
        ShowDialog(dialogId);
        ShowMask(maskKey, true);
        UIGuide.Instance?.ShowLongPress(fingerKey, 0);
    }

    /// <summary>Points until the target is pressed. Nothing is darkened; while the mask is on, nothing else can be pressed.</summary>
    protected IEnumerator ShowFingerOutMask(GuideTargetID fingerKey, float delayShow = 0, string audioName = "", int dialogId = 0)
    {
        if (!HasTargetOrExit(fingerKey)) yield break;
        ShowDialog(dialogId);
        UIGuide.Instance?.ShowMaskTarget(fingerKey);
        UIGuide.Instance?.ShowFinger(fingerKey, delayShow);
        yield return WaitForClickOutMask(fingerKey);
        HideDialog();
    }

    protected static IEnumerator ShowDrag(GuideTargetID maskTarget, string audioName, Vector2 start, Vector2 end, int multiple)
    {
        ShowMask(maskTarget, false);
        yield return ShowDragOutMask(maskTarget, audioName, start, end, multiple);
        HideMask();
    }

    protected static IEnumerator ShowDragOutMask(GuideTargetID maskTarget, string audioName, Vector2 start, Vector2 end, int multiple)
    {
        UIGuide.Instance?.ShowDrag(start, end, 0);
        yield return WaitForDrag(maskTarget, multiple);
        HideDrag();
    }

    /// <summary>Leads to the build page (left) or the wheel page, by their buttons in the bar.</summary>
    protected virtual IEnumerator ShowSwipe(bool isLeft, bool isMask, string audioName = "", int dialogId = 0)
    {
        if (isMask) ShowMask(GuideTargetID.None, true);
        if (dialogId > 0)
        {
            ShowDialog(dialogId);
            yield return WaitForSwipeDialog(isLeft, dialogId);
        }

        // Without a hole the mask would keep the player from the very button that the finger points at.
        GuideTargetID button = isLeft ? GuideTargetID.NaviBuild : GuideTargetID.NaviWheel;
        UIGuide.Instance?.ShowMaskTarget(button);
        ShowFingerOutMaskSyn(button);
        while (!IsOnPage(isLeft)) yield return null;
        HideFinger();
        HideMask();
        HideDialog();
    }

    /// <param name="userSpecialMask">Leaves the sector under the wheel's pointer bright, instead of a hole around the target.</param>
    protected static IEnumerator ShowIntroduceDialogWithMask(GuideTargetID maskKey, IntroduceDialogCofigItem item, bool userSpecialMask)
    {
        if (userSpecialMask) ShowWheelSectorMask();
        ShowMask(maskKey, userSpecialMask);
        yield return null;
        if (UIGuide.Instance is not { } overlay) yield break;
        item.SetDialogPos(overlay.GetPosY());
        if (userSpecialMask) HideMask();
        yield return overlay.ShowIntroduceDialog(item);
        HideWheelSectorMask();
        HideMask();
    }

    /// <summary>The click does what it always does; the guide only learns of it. A target that goes away ends the guide.</summary>
    protected IEnumerator WaitForClick(GuideTargetID targetId)
    {
        if (Mgr.GetTarget(targetId) is { } target)
        {
            (_guideTargetId, _fingerTarget, _targetSeenAt) = (targetId, target.transform, Time.ExactNow);
            (_curButton, _curButton3D) = (_fingerTarget.GetBelow<Button>(), _fingerTarget.GetBelow<Button3D>());
            yield return _curButton is null && _curButton3D is null ? WaitWithoutButton(target) : WaitForButton(target);
        }

        HideFingerAndDialog();
    }

    protected IEnumerator WaitFingerClickFinish()
    {
        try
        {
            while (!_isClick && !ExitIfTargetIsLost())
            {
                if (_guideTargetId == GuideTargetID.Wheel && _curButton is LongPressButton { IsPointerDown: true }) OnClickCurButton();
                else yield return null;
            }
        }
        finally
        {
            UIGuide.Instance?.StandAside(false);
        }
    }

    protected IEnumerator WaitForClickOutMask(GuideTargetID tKey)
    {
        yield return tKey switch
        {
            GuideTargetID.AttackSelect => WaitForGuideEvent(GuideEvent.AttackSelectShow),
            GuideTargetID.MainMenuFriendBtn => WaitForGuideEvent(GuideEvent.MainMenuShow),
            GuideTargetID.SelectSharkSkill or GuideTargetID.PetSecondClose or GuideTargetID.PetOctopus => WaitForClickTime(0),
            GuideTargetID.StealSelect => WaitForGuideEvent(GuideEvent.StealSelectShow),
            _ => WaitForClick(tKey),
        };
        HideFinger();
        if (tKey == GuideTargetID.MainMenuFriendBtn) ExitOnce();
    }

    /// <summary>For the spin button, until auto play runs. Any other target is not waited for.</summary>
    protected static IEnumerator WaitForLongPress(GuideTargetID targetId)
    {
        if (Mgr.IsContainTargetKey(targetId))
        {
            if (targetId != GuideTargetID.Wheel) yield break;
            AllowSpin(true);
            while (!WheelButtonMgr.Instance.IsAutoPlay) yield return Wait.EndOfFrame;
            Mgr.RemoveEvent(GuideEvent.WheelPlaying);
            AllowSpin(false);
        }

        HideFingerAndDialog();
    }

    protected static IEnumerator WaitForSwipeDialog(bool isLeft, int dialogId)
    {
        if (dialogId == 0) yield break;
        for (float waited = Time.Delta; !IsOnPage(isLeft) && waited < SwipeDialogSeconds; waited += Time.Delta) yield return null;
    }

    protected static IEnumerator WaitForDrag(GuideTargetID maskTarget, int multiple)
    {
        if (maskTarget == GuideTargetID.RingRect) yield return WaitForMultipleChange(multiple);
    }

    protected static IEnumerator WaitForMultipleChange(int multiple) => Until(() => BetData.Multiple == multiple);

    protected static IEnumerator WaitForCameraStatus(CameraStatus status) => Until(() => Mgr.CameraStatus == status);

    protected static IEnumerator WaitForGuideEventTrue(GuideEvent type) => Until(() => Mgr.GetEventValue(type));

    /// <summary>For as long as the flag is set.</summary>
    protected static IEnumerator WaitForGuideEvent(GuideEvent type) => Until(() => !Mgr.GetEventValue(type));

    protected static IEnumerator WaitForWheelPlayFinish()
    {
        while (WheelButtonMgr.IsSpinning) yield return null;
        yield return WaitForGuideEvent(GuideEvent.WheelRotating);
    }

    protected static IEnumerator WaitForWinOpen(WinID winId) => Until(() => UIManager.Instance.IsWinShowing(winId));

    /// <summary>One that does not come ends the guide.</summary>
    protected IEnumerator WaitForFingerTargetRegister(GuideTargetID fingerKey)
    {
        double limit = Time.ExactNow + TargetLimitSeconds;
        while (!Mgr.IsContainTargetKey(fingerKey) && !Time.Reached(limit)) yield return null;
        HasTargetOrExit(fingerKey);
    }

    /// <summary>Input is off meanwhile.</summary>
    protected static IEnumerator WaitForTime(float time)
    {
        using Hold hold = Hold.Input();
        yield return Yielders.GetWaitForSeconds(time);
    }

    /// <summary>Until a press anywhere, or for so many seconds unless that is 0.</summary>
    protected static IEnumerator WaitForClickTime(float time)
    {
        for (float waited = Time.Delta; !Input.PointerPressed && (time == 0 || waited < time); waited += Time.Delta) yield return null;
    }

    protected void OnClickCurButton()
    {
        StopListeningToButtons();
        HideFingerAndDialog();
        OnClickCallBack(_fingerTarget);
    }

    protected void OnClickCallBack(Node? go) => _isClick |= go == _fingerTarget;

    /// <summary>The player has left the window in which the target lives.</summary>
    protected static bool IsExitCheckCondition(GuideTarget target)
    {
        (string wanted, string current) = (target.configItem?.TargetWin ?? "", Mgr.CurrentWinName);
        bool covered = wanted == "" && current != "";
        if (!covered && current.Contains(wanted, StringComparison.Ordinal)) return false;
        Debug.Log(covered ? "IsExitCheckCondition 1" : "IsExitCheckCondition 2");
        return true;
    }

    protected static void AllowSpin(bool allowed) =>
        GameStateMgr.Instance?.WheelButonEnabled.SetValue(allowed || Mgr.HasLetGo, GameStateChannel.Guide);

    private bool HasTargetOrExit(GuideTargetID targetId)
    {
        bool has = Mgr.IsContainTargetKey(targetId);
        if (!has) ExitOnce();
        return has;
    }

    /// <summary>There no press reaches it, and the mask keeps the player from closing that window.</summary>
    private static bool IsUnderAnotherWindow(Node target) => target.GetAbove<UIWin>() is { } win && UIManager.Instance.IsCovered(win.ID);

    /// <summary>A reward has come meanwhile, say, and the mask would keep the player from claiming it.</summary>
    private static bool IsCovered(Node target) =>
        (PopupMgr.Instance.PopupActive || RewardMgr.Instance.IsDisplayingReward) && PointerDispatch.Enabled
        && PointerCast.TopMost(target.ScreenCenter)?.Node is { } top && top != target && !top.IsBelow(target) && !target.IsBelow(top)
        && top.GetAbove<UIGuide>() is null;

    private static bool IsOnPage(bool build) => build ? NavigationMgr.Instance.IsOnBuildPage : NavigationMgr.Instance.IsOnWheelPage;

    private static IEnumerator Until(Func<bool> condition)
    {
        while (!condition()) yield return null;
    }

    private static void HideFingerAndDialog()
    {
        HideFinger();
        HideDialog();
    }

    private IEnumerator ExitIEnumerator()
    {
        yield return Wait.EndOfFrame;
        if (IsCompleted) yield break;
        _isLoadUI = false;
        bool current = Mgr.IsCurrent(this);
        if (current || !Mgr.IsGuideing) GiveScreenBack();
        if (current) yield return Mgr.ExitGuide();
        Complete();
    }

    private IEnumerator WaitForButton(GuideTarget target)
    {
        _isClick = false;

        // The spin button acts as it goes down.
        if (_guideTargetId != GuideTargetID.Wheel) _curButton?.AfterClick += OnClickCurButton;
        _curButton3D?.OnClick += OnClickCurButton;
        try
        {
            if (target.configItem is not { IsNeedWin: true }) yield return WaitFingerClickFinish();
            else while (!_isClick && !ExitIfWindowIsLeft(target) && !ExitIfTargetIsLost()) yield return Wait.EndOfFrame;
        }
        finally
        {
            StopListeningToButtons();
            UIGuide.Instance?.StandAside(false);
        }

        // A dialog that came in the click's own frame would take that click for its own.
        if (_isClick) yield return null;
    }

    private IEnumerator WaitWithoutButton(GuideTarget target)
    {
        switch (_guideTargetId)
        {
            case GuideTargetID.Wheel:
                AllowSpin(true);
                while (!Mgr.GetEventValue(GuideEvent.WheelPlaying) && !ExitIfWindowIsLeft(target)) yield return null;
                Mgr.RemoveEvent(GuideEvent.WheelPlaying);
                break;
            case GuideTargetID.HelpCard:
                yield return Until(static () => FriendHelpAction.Instance?.CurrentStage == FriendHelpActionStage.rotate);
                break;
            case GuideTargetID.DungeonCannon or GuideTargetID.HelpCardMiddle:
                yield return WaitForClickTime(0);
                break;
        }

        // The step is over, also for a WaitFingerClickFinish that follows.
        _isClick = true;
    }

    private void StopListeningToButtons()
    {
        _curButton?.AfterClick -= OnClickCurButton;
        _curButton3D?.OnClick -= OnClickCurButton;
    }

    private bool ExitIfWindowIsLeft(GuideTarget target)
    {
        bool left = IsExitCheckCondition(target);
        if (left) ExitOnce();
        return left;
    }

    private bool ExitIfTargetIsLost()
    {
        if (_fingerTarget is { ActiveInTree: true, IsDestroyed: false } && !IsUnderAnotherWindow(_fingerTarget)) _targetSeenAt = Time.ExactNow;
        if (_fingerTarget is { IsDestroyed: false } && Time.ExactNow - _targetSeenAt < LostTargetSeconds)
        {
            UIGuide.Instance?.StandAside(IsCovered(_fingerTarget));
            return false;
        }

        ExitOnce();
        return true;
    }
}
