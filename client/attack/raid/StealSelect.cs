namespace Tidewarden.Client;

/// <summary>The bubbles over the three heaps of a raid.</summary>
public sealed class StealSelect : Component
{
    private const int GuidedButton = 1;
    private const float ShowGap = 0.15f, HideGap = 0.2f;

    private static readonly OnDemand<StealSelect> Select = new("IslandButton/StealSelect");

    [Bound] public IslandButton[] buttons = [];

    /// <summary>What the foot of the screen says.</summary>
    [Bound] private Node _call = null!;

    private Routine? _motion;
    private bool _visible;

    /// <summary>A routine.</summary>
    public static IEnumerator Show()
    {
        yield return Select.Make();
        if (Select.Instance is { _visible: false } select) select.Begin(visible: true, select.ShowButtons());
    }

    public static void Hide()
    {
        if (Select.Instance is not { _visible: true } select) return;
        Array.ForEach(select.buttons, static button => button.Freeze());
        select.Begin(visible: false, select.HideButtons());
        GuideMgr.Instance.RemoveTarget(GuideTargetID.StealSelect);
    }

    public static new void Destroy() => Select.Destroy();

    protected override void Awake()
    {
        for (int i = 0; i < buttons.Length; i++) buttons[i].index = i;
    }

    private void Begin(bool visible, IEnumerator motion)
    {
        _visible = visible;
        _call.SetActive(visible && !GuideMgr.Instance.IsGuideing);
        _motion?.Stop();
        _motion = Run(motion);
    }

    private IEnumerator ShowButtons()
    {
        Array.ForEach(buttons, static button => button.HideAtOnce());
        for (int i = 0; i < buttons.Length; i++)
        {
            if (Global.stealController?.HeapOf(i) is { } heap && Global.Camera is { } rig)
                buttons[i].Rect.AnchoredPosition = Node.ScreenToLocal(ScreenSpace.ToScreen(heap.Top, rig.CameraComponent));
            buttons[i].Show();
            if (i == GuidedButton)
            {
                GuideMgr.Instance.SetTarget(GuideTargetID.StealSelect, buttons[i].Node, GuideTargetType.UI);
                GuideMgr.Instance.InvokeEvent(GuideEvent.StealSelectShow);
            }

            yield return Wait.Seconds(ShowGap);
        }
    }

    private IEnumerator HideButtons()
    {
        GuideMgr.Instance.RemoveEvent(GuideEvent.StealSelectShow);
        foreach (IslandButton button in buttons.Where(static button => button.Visible))
        {
            button.Hide(animation: true);
            yield return Wait.Seconds(HideGap);
        }
    }
}
