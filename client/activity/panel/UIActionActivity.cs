namespace Tidewarden.Client;

/// <summary>The activity panel: a banner for each activity that is filed in it and shown.</summary>
public sealed class UIActionActivity : UIWin
{
    private const float SecondsForWholeList = 0.3f;

    private static readonly Dictionary<string, Type> ItemClasses =
        TypeScan.Marked<ActivityPanelItemAttribute>().ToDictionary(found => found.Mark.Id, found => found.Type);

    [Bound] private Rect _containerRectTrans = null!;
    [Bound] private VirtualList _virtualList = null!;
    [Bound] private Node _empty = null!;

    private List<ActivityData> _dataList = [];
    private Routine? _shake;

    private ScrollView Scroll => _virtualList.scrollRect;

    public static float GetAutoMoveTime(float distance) => Math.Abs(distance) * SecondsForWholeList;

    /// <summary>The scroll position at which an activity is in view; the top for one that is not listed.</summary>
    public float GetActivityItemNormalizedPosition(string id) =>
        1 - Math.Clamp(_dataList.FindIndex(data => data.Id == id) / (float)Math.Max(1, _dataList.Count - 1), 0, 1);

    public void EnableScrollView(bool enable) => Scroll.Enabled = enable;

    protected override void OnAwake() => _virtualList.OnRequestItem = OnRequestItem;

    protected override void OnWinEnable()
    {
        Listeners.On<string>(EventNames.MoveToActivityItem, OnMoveToActivityItem);
        Listeners.On(EventNames.RefreshActivityStatus, SetupContent);
    }

    protected override void OnOpen(object? openParams)
    {
        SetupContent();
        _shake?.Stop();
        _shake = Run(Shake());
    }

    protected override void OnClose()
    {
        base.OnClose();
        EventCenter.Invoke(EventNames.OnActionActivityPanelClose);
    }

    private void SetupContent()
    {
        _dataList = ActivityCenterMgr.Instance.GetActivityDataForPosition(ActivityPosition.ActivityPanel);
        _dataList.Sort(ActivityCenterMgr.SortComparatorForPriorityAscending);
        EmptyNote.Show(_empty, _dataList.Count == 0, ActivityCenterMgr.Instance.IsDataBack);
        EnableScrollView(true);
        _virtualList.Rebuild(_dataList.Count);
        Scroll.StopMoving();
        Scroll.VerticalPosition = 1;
    }

    // A row gets a new component each time, so that it never keeps the class of the activity that it showed before.
    private void OnRequestItem(VirtualListItem row)
    {
        ActivityData data = _dataList[row.Index];
        row.Node.Get<ActionActivityItem>()?.DestroyNow();
        var item = (ActionActivityItem)row.Node.Add(ItemClasses.GetValueOrDefault(data.Id, typeof(ActionActivityItem)));
        item.SetItem(data, EnableScrollView);
        row.Node.Name = data.Id;
    }

    private IEnumerator Shake()
    {
        yield return Wait.Seconds(_popup!.showDuration);
        Node container = _containerRectTrans.Node;
        yield return container.ScaleXTo(1.08f, 0.15f).Eased(Ease.OutSine)
            .OnComplete(() => container.ScaleXTo(1, 0.25f).Eased(Ease.OutBack));
    }

    // A guide goes on to point at the banner, which must then stay where it is.
    private void OnMoveToActivityItem(string id)
    {
        float target = GetActivityItemNormalizedPosition(id);
        Scroll.ScrollTo(target, GetAutoMoveTime(Scroll.VerticalPosition - target), callback: () => Run(HoldStill()));
    }

    private IEnumerator HoldStill()
    {
        EnableScrollView(false);
        while (GuideMgr.Instance.IsGuideing) yield return null;
        EnableScrollView(true);

        // The banner to which the guide led was kept shut for it.
        foreach (VirtualListItem row in _virtualList.Items) row.Node.Get<ActionActivityItem>()?.SetLockStatus();
    }
}
