namespace Tidewarden.Client;

public enum MainEntranceAnchorDirection { TopToBottom, BottomToTop }

/// <summary>A bar with one entrance for each activity that runs at its position, in the order of their priorities.</summary>
public sealed class MainEntranceAnchor : Component
{
    [Bound] private ActivityPosition _position = ActivityPosition.Custom;
    [Bound] private MainEntranceAnchorDirection _direction = MainEntranceAnchorDirection.TopToBottom;

    /// <summary>For an activity that has no template of its own, or whose template does not load.</summary>
    [Bound] private Template _defaultPrefab = null!;

    private readonly Dictionary<string, MainEntranceItem> _itemDict = [];
    private readonly Dictionary<string, ItemAssetRequestInfo> _assetRequestDict = [];
    private readonly Listeners _listeners = new();
    private bool _isLoadingItems;

    public static ReportTernaryModuleID GetReportTypeByPosition(ActivityPosition position) => position switch
    {
        >= ActivityPosition.MainTopLeft and <= ActivityPosition.MainBottomLeft => ReportTernaryModuleID.MainUI,
        ActivityPosition.IslandTopLeft => ReportTernaryModuleID.BuildUI,
        _ => ReportTernaryModuleID.none,
    };

    protected override void OnEnable()
    {
        _listeners.On(EventNames.ActivityDataReady, Setup);
        _listeners.On(EventNames.RefreshActivityStatus, Setup);
        _listeners.On(EventNames.NewIsland, Setup);
        Setup();
    }

    protected override void OnDisable() => _listeners.Clear();

    protected override void OnDestroy()
    {
        foreach (ItemAssetRequestInfo info in _assetRequestDict.Values) info.Request.Unload();
    }

    private void Setup() => Run(SetupItems());

    private IEnumerator SetupItems()
    {
        while (_isLoadingItems) yield return null;
        _isLoadingItems = true;
        try
        {
            List<ActivityData> shown = ActivityCenterMgr.Instance?.GetActivityDataForPosition(_position) ?? [];
            RemoveEndedItems(shown);
            foreach (ActivityData data in shown)
            {
                // An entrance that stands already gets the new records that a new island brings.
                if (!_itemDict.TryGetValue(data.Id, out MainEntranceItem? item)) yield return LoadItem(data);
                else if (item.Data != data) item.SetItem(data, _position, item.AssetRequestPath);
            }
            SortItems();
        }
        finally
        {
            _isLoadingItems = false;
        }
    }

    private void RemoveEndedItems(List<ActivityData> shown)
    {
        foreach ((string id, MainEntranceItem item) in _itemDict)
        {
            if (item.Data!.IsActive && shown.Exists(data => data.Id == id)) continue;
            item.DestroyItem();
            _itemDict.Remove(id);
            if (!_assetRequestDict.TryGetValue(item.AssetRequestPath, out ItemAssetRequestInfo? info)) continue;
            info.ActivityIds.Remove(id);
            if (info.ActivityIds.Count > 0) continue;
            info.Request.Unload();
            _assetRequestDict.Remove(item.AssetRequestPath);
        }
    }

    private IEnumerator LoadItem(ActivityData data)
    {
        string path = ActivityDataFactory.GetSpecialEntrancePrefabPath(data);
        Template? template = null;
        if (path != "")
        {
            // Recorded before the wait, so that a setup which is stopped meanwhile loses no reference.
            if (!_assetRequestDict.TryGetValue(path, out ItemAssetRequestInfo? info))
            {
                info = new ItemAssetRequestInfo(GameAssets.LoadAsync<Template>(path), []);
                _assetRequestDict[path] = info;
            }

            info.ActivityIds.Add(data.Id);
            yield return info.Request;
            template = info.Request.As<Template>();
            if (template is null && info.Request.Error is null) Debug.LogError($"The entrance of \"{data.Id}\" has no template {path}");
        }

        var item = (template ?? _defaultPrefab).Instantiate<MainEntranceItem>(Node);
        item.Node.Name = data.Id;
        _itemDict[data.Id] = item;
        item.SetItem(data, _position, path);
        if (data.Id == ActivityName.VipSubscription && Node.Get<VipSubscriptionEntranceAnchor>() is null)
        {
            var anchor = Node.Add<VipSubscriptionEntranceAnchor>();
            anchor.InitSetting(SubscriptionEntranceType.Main, item.Trans, needHideAnchor: true, GetReportTypeByPosition(_position));
        }
    }

    private void SortItems()
    {
        foreach (MainEntranceItem item in _itemDict.Values.OrderBy(static item => item.Data!.Priority))
        {
            if (_direction == MainEntranceAnchorDirection.TopToBottom) item.Node.SetAsLastSibling();
            else item.Node.SetAsFirstSibling();
        }
    }

    /// <summary>A template, and the activities whose entrances keep it loaded.</summary>
    private sealed record ItemAssetRequestInfo(GameAssetRequest Request, HashSet<string> ActivityIds);
}
