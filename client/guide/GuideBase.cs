namespace Tidewarden.Client;

/// <summary>One guide: a routine written in steps on the overlay. <see cref="GuideMgr"/> runs it, and ends it on every way out.</summary>
public abstract class GuideBase(GuideID type)
{
    public GuideID Type => type;

    /// <summary>It has asked to end, which it does within a frame.</summary>
    public bool IsExiting { get; private set; }

    /// <summary>Emptied when it ends.</summary>
    protected Listeners Listeners { get; } = new();

    /// <summary>The overlay is there, and the steps have begun.</summary>
    protected bool IsStarted { get; private set; }

    public void Exit() => IsExiting = true;

    internal IEnumerator StartGuide()
    {
        Init();
        yield return UIGuide.Initialize();
        while (WheelButtonMgr.IsSpinning) yield return null;
        IsStarted = UIGuide.Instance is not null;
        if (IsStarted) yield return MainGuide();
        else Exit();
    }

    /// <summary>Also when the scene has ended under it.</summary>
    internal virtual void Release()
    {
        Listeners.Clear();
        UIGuide.Instance?.Hide();
    }

    protected internal virtual void Update() { }

    protected internal virtual void OnGuideExit() { }

    /// <summary>It is no longer the current guide.</summary>
    protected internal virtual void OnExitDone() { }

    protected virtual void Init() { }

    protected abstract IEnumerator MainGuide();

    /// <summary>Shows at once. Like all steps with a target, it ends the guide when there is none.</summary>
    protected void ShowLongPressWithMask(GuideTargetID targetId)
    {
        if (TargetOrExit(targetId) is { } target) UIGuide.Instance!.ShowLongPress(target);
    }

    /// <summary>A routine: points at a button until it is clicked. The click does what it always does.</summary>
    protected IEnumerator ShowFinger(GuideTargetID targetId, bool darken)
    {
        if (TargetOrExit(targetId) is not { } target || target.GetBelow<Button>() is not { } button) yield break;
        bool clicked = false;
        void OnClick() => clicked = true;

        UIGuide.Instance!.ShowFinger(target, darken);
        button.Clicked += OnClick;
        try
        {
            while (!clicked && target.ActiveInTree) yield return null;
        }
        finally
        {
            button.Clicked -= OnClick;
        }
    }

    private Node? TargetOrExit(GuideTargetID targetId)
    {
        if (GuideMgr.Instance.GetTarget(targetId) is { ActiveInTree: true } target) return target;
        Exit();
        return null;
    }
}

/// <summary>Takes the screen until its steps are over.</summary>
public abstract class ForceGuideBase(GuideID type) : GuideBase(type)
{
    internal override void Release()
    {
        base.Release();
        SetScreenFree(true);
    }

    protected override void Init() => SetScreenFree(false);

    /// <summary>A routine: the texts "Guide.dialog.ID", each until a click.</summary>
    protected static IEnumerator ShowDialogListOnMask(params int[] idList)
    {
        foreach (int id in idList) yield return UIGuide.Instance!.ShowDialog(Language.GetText($"Guide.dialog.{id}"));
    }

    private static void SetScreenFree(bool free)
    {
        GameStateMgr.Instance?.CameraSwipEnabled.SetValue(free, GameStateChannel.Guide);
        GameStateMgr.Instance?.WheelButonEnabled.SetValue(free, GameStateChannel.Guide);
        NavigationMgr.Instance?.HandleGestureResponse(free);
        UIInform.CanShow = free;
    }
}

/// <summary>Only hints. It stays after its steps, until it has to pause or another guide wants the screen.</summary>
public abstract class OptionalGuideBase(GuideID type) : GuideBase(type)
{
    protected internal override void Update()
    {
        if (IsStarted && IsPause()) Exit();
    }

    protected abstract bool IsPause();
}
