namespace Tidewarden.Client;

/// <summary>The guides' dialogs and targets, as they ship with the program. They are read at the first use.</summary>
public sealed class GuideConfig : PlainSingleton<GuideConfig>
{
    public const string DialogConfigFileName = "dialogConfig", GuideConfigFileName = "guideConfig", TargetConfigFileName = "targetConfig";

    private readonly Dictionary<int, DialogConfigItem> _dialogConfigs = [];
    private readonly Dictionary<GuideTargetID, TargetConfigItem> _targetConfigs = [];
    private JsonNode?[]? guideInfos;

    public GuideConfig() => InitData();

    public static JsonNode? ReadJsonData(string fileName) => JsonUtils.ReadFromResource("GuideConfig/" + Path.GetFileNameWithoutExtension(fileName));

    public DialogConfigItem? GetDialogConfigItem(int id) => _dialogConfigs.GetValueOrDefault(id);

    public TargetConfigItem? GetTargetConfigItem(GuideTargetID id) => _targetConfigs.GetValueOrDefault(id);

    /// <summary>Each is what a <see cref="GuideConfigItem"/> parses.</summary>
    public IReadOnlyList<JsonNode?> GetGuideInfos()
    {
        if (guideInfos is null) InitGuideConfig();
        return guideInfos ?? [];
    }

    public void InitData()
    {
        if (_dialogConfigs.Count > 0) return;
        InitDialogConfig();
        InitGuideConfig();
        InitTargetConfig();
    }

    public void InitDialogConfig()
    {
        if (_dialogConfigs.Count == 0 && Read(DialogConfigFileName, "DialogConfig Data is Null") is { } json)
            ParseDialogConfig(json);
    }

    public void InitGuideConfig()
    {
        if (guideInfos is null or [] && Read(GuideConfigFileName, "GuideConfig Data is Null") is { } json)
            guideInfos = json.GetArray("_d");
    }

    public void InitTargetConfig()
    {
        if (_targetConfigs.Count == 0 && Read(TargetConfigFileName, "TargetConfig Data is Null") is { } json)
            ParseTargetConfig(json);
    }

    /// <summary>The first row of an id counts.</summary>
    public void ParseDialogConfig(JsonNode? json)
    {
        _dialogConfigs.Clear();
        foreach (JsonNode? row in json.GetArray("dialog"))
        {
            var item = new DialogConfigItem();
            item.ParseData(row);
            _dialogConfigs.TryAdd(item.Id, item);
        }
    }

    public void ParseTargetConfig(JsonNode? json)
    {
        _targetConfigs.Clear();
        foreach (JsonNode? row in json.GetArray("target"))
        {
            var item = new TargetConfigItem();
            item.ParseData(row);
            _targetConfigs.TryAdd(item.TargetID, item);
        }
    }

    private static JsonNode? Read(string fileName, string error)
    {
        JsonNode? json = ReadJsonData(fileName);
        if (json is null) Debug.LogError(error);
        return json;
    }

    [WarmUp]
    private static void WarmUp() => _ = new GuideConfig();
}
