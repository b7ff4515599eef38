using pb;

namespace Tidewarden.Client;

/// <summary>The help window's tree of questions and answers. It is read anew at each <see cref="RequestConfig"/>.</summary>
public sealed class SmartFeedbackMgr : ComponentSingleton<SmartFeedbackMgr>
{
    /// <summary>Of an entry of the help list, in points.</summary>
    public const int MinItemHeight = 100;

    private readonly Dictionary<string, SmartFeedBackItemData> _smartFeedbackDataDict = [];

    /// <summary>Whether the help window offers the way to the customer service.</summary>
    public bool IsShowServiesBtn { get; private set; } = true;

    public string FeedSucWords => Language.GetText("SmartFeedback.Content.FeedSuccess");

    /// <summary>The callback comes once for each of the two tables that loads, in either order.</summary>
    public void RequestConfig(Action? ConfigLoadResult)
    {
        Request<SmartFeedbackConfigAry>(ConfigKeys.SmartFeedbackConfig, ParseFeedbackConfig, ConfigLoadResult);
        Request<SmartFeedbackConfigConfigAry>(ConfigKeys.SmartFeedbackDisplayConfig, ParseFeedbackDisplayConfig, ConfigLoadResult);
    }

    public void ParseFeedbackConfig(SmartFeedbackConfigAry? table)
    {
        if (table is null) return;
        _smartFeedbackDataDict.Clear();
        foreach (SmartFeedbackConfig row in table.Ary)
            _smartFeedbackDataDict[row.Index] = new SmartFeedBackItemData(row);
    }

    public void ParseFeedbackDisplayConfig(SmartFeedbackConfigConfigAry? table)
    {
        if (table?.Ary is [.., var last]) IsShowServiesBtn = last.ShowCustomService == 1;
    }

    public bool IsContainItem(string id) => _smartFeedbackDataDict.ContainsKey(id);

    /// <summary>An empty item for an id that is not known.</summary>
    public SmartFeedBackItemData GetItemDataById(string id) => _smartFeedbackDataDict.GetValueOrDefault(id) ?? new SmartFeedBackItemData(id);

    /// <summary>An item may stand under several parents: its order and its parent are those of the one that was asked for last.</summary>
    public List<SmartFeedBackItemData> GetChildrenItemData(SmartFeedBackItemData? item)
    {
        List<SmartFeedBackItemData> children = [];
        if (item is null) return children;
        foreach ((int index, string id) in item.ChildrenIDsString.Split('|').Index())
        {
            if (id == "" || !_smartFeedbackDataDict.TryGetValue(id, out SmartFeedBackItemData? child)) continue;
            child.SetInfoAsChild(index + 1, item.ID);
            children.Add(child);
        }

        return children;
    }

    protected override void OnDestroy() => _smartFeedbackDataDict.Clear();

    private static void Request<T>(string key, Action<T?> parse, Action? handled) where T : class
    {
        CoroutineProxy.Start(ConfigCenterMgr.Instance.RequestConfig<object>(key, table =>
        {
            parse(table as T);
            handled?.Invoke();
        }));
    }
}
