namespace Tidewarden.Client;

/// <summary>What waits for the player in the union, by kind. Each change is published with <see cref="EventNames.UnionRed"/>.</summary>
public sealed class UnionRedController
{
    private readonly Listeners _listeners = new();
    private readonly Dictionary<UnionRedType, bool> _dictNotice = [];

    public UnionRedController()
    {
        InitData();
        _listeners.On(EventNames.NewDays, OnNewDaysUpdateData);
    }

    public bool IsRed => _dictNotice.ContainsValue(true);

    public void InitData()
    {
        _dictNotice.Clear();
        foreach (UnionRedType type in Enum.GetValues<UnionRedType>()) _dictNotice[type] = false;
    }

    public bool GetUnionRedByType(UnionRedType type) => _dictNotice[type];

    public void Add(UnionRedType type, bool isShow)
    {
        _dictNotice[type] = isShow;

        // These two share a dot, that of the targets.
        if (type is UnionRedType.DinnerReward or UnionRedType.TaskReward)
            isShow = _dictNotice[UnionRedType.DinnerReward] || _dictNotice[UnionRedType.TaskReward];
        EventCenter.Invoke(EventNames.UnionRed, KeyValuePair.Create(type, isShow));
    }

    /// <summary>Like <see cref="Add"/>, and also updates the dots of the buttons that lead to the union.</summary>
    public void AddRed(UnionRedType type, bool isShow)
    {
        Add(type, isShow);
        ActivityCenterMgr.Instance?.RefreshActivityNotice(ActivityName.Union);
        NavigationMgr.Instance?.RefreshNotice(NavigationName.Union);
    }

    public void ResetData()
    {
        InitData();
        _listeners.Clear();
        foreach (UnionRedType type in _dictNotice.Keys.ToArray())
            EventCenter.Invoke(EventNames.UnionRed, KeyValuePair.Create(type, false));
        ActivityCenterMgr.Instance?.RefreshActivityNotice(ActivityName.Union);
        NavigationMgr.Instance?.RefreshNotice(NavigationName.Union);
    }

    private static void OnNewDaysUpdateData()
    {
        if (!UnionDefine.IsUnionOpen && UnionDefine.StartTime.RemainTime < 1) UnionDefine.IsUnionOpen = true;
    }
}

/// <summary>The dots of the union's button: red for who asks to join, green for what can be collected.</summary>
[NavigationPage(NavigationName.Union)]
public sealed class NavigationDataUnion(string id) : NavigationData(id)
{
    public override bool IsShowRedNotice() => Has(UnionRedType.ApplyMessage);

    public override bool IsShowGreenNotice() => GreenNoticeNum() > 0;

    public override int RedNoticeNum() => Has(UnionRedType.ApplyMessage) ? 1 : 0;

    public override int GreenNoticeNum() => (Has(UnionRedType.TaskReward) ? 1 : 0) + (Has(UnionRedType.SignReward) ? 1 : 0);

    public override bool IsSelectedHideDotNotice() => false;

    private static bool Has(UnionRedType type) => UnionManager.Instance.RedController.GetUnionRedByType(type);
}

[ActivityRecord(ActivityName.Union)]
public sealed class ActDataUnion : ActivityData
{
    public ActDataUnion(JsonNode? json) : base(json) =>
        (ReportModuleID, ClickModuleID) = (ReportSecondaryModuleID.union, ReportEntranceClickModuleID.union);

    public override bool IsShowAble() => UnionManager.Instance.IsUnLock;

    public override bool IsShowNotice() => UnionManager.Instance.RedController.IsRed;
}
