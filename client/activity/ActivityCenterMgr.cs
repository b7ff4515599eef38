namespace Tidewarden.Client;

/// <summary>The running activities, and where their entrances stand. It does not ask the server for its list yet.</summary>
public sealed class ActivityCenterMgr : ComponentSingleton<ActivityCenterMgr>
{
    private readonly Dictionary<string, ActivityData> _allActivityDict = [];
    private readonly Dictionary<(string Id, ActivityPosition Position), Rect> _dictEntrances = [];

    /// <summary>The list is known. Nobody asks for one yet, so there is none to wait for.</summary>
    public bool IsDataBack { get; internal set; } = true;

    /// <summary>Takes the place of one with the same id. The bars see it at the next change of any activity's status.</summary>
    public void InsertAct(ActivityData data) => _allActivityDict[data.Id] = data;

    public ActivityData? GetActDataByID(string id) => _allActivityDict.GetValueOrDefault(id);

    public bool IsActivityShow(string activityName) => GetActDataByID(activityName)?.IsActive == true;

    public bool IsActivityShow(string activityName, bool ignoreCase) => ignoreCase
        ? _allActivityDict.Values.FirstOrDefault(data => data.Id.Equals(activityName, StringComparison.OrdinalIgnoreCase))?.IsActive == true
        : IsActivityShow(activityName);

    /// <summary>Lets the activity's entrances look at their red dot again.</summary>
    public void RefreshActivityNotice(string id) => EventCenter.Invoke(EventNames.RefreshActivityNotice, id);

    public List<ActivityData> GetActivityDataForPosition(ActivityPosition position) =>
        [.. _allActivityDict.Values.Where(data => data.Positions.Contains(position) && data.IsActive)];

    /// <summary>Through which entrance the player reaches the activity: its own, or that of the panel in which it is filed.</summary>
    public string GetEntranceActivityId(string id)
    {
        bool IsAt(params ActivityPosition[] positions) => _allActivityDict.GetValueOrDefault(id)?.Positions.Intersect(positions).Any() == true;

        if (IsAt(ActivityPosition.MainTopLeft, ActivityPosition.MainTopRight, ActivityPosition.MainBottomLeft, ActivityPosition.MainBottomRight))
            return id;
        return IsAt(ActivityPosition.ActivityPanel) ? "activity" : IsAt(ActivityPosition.MissionPanel) ? "mission" : id;
    }

    public void RegisterEntrance(string activityId, ActivityPosition position, Rect rect) => _dictEntrances[(activityId, position)] = rect;

    /// <summary>At the first of the positions that has one.</summary>
    public Rect? FindEntrance(string activityId, params ActivityPosition[] positions) =>
        positions.Select(position => _dictEntrances.GetValueOrDefault((activityId, position))).FirstOrDefault(rect => rect?.Node.Alive() is not null);

    protected override void OnAwake() => PreDownloadRules.Instance.IsActivityShow = IsActivityShow;
}
