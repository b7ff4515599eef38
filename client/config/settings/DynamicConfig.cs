using System.Globalization;
using pb;

namespace Tidewarden.Client;

/// <summary>The settings that the server publishes in "ClientGeneral.bytes". There is always an answer: each has a built-in default.</summary>
public static class DynamicConfig
{
    private static readonly Dictionary<string, string> s_configDict = [];

    static DynamicConfig()
    {
        World.Resetting += () =>
        {
            s_configDict.Clear();
            IsConfigBack = false;
        };
    }

    /// <summary>Whether the table has arrived in this login.</summary>
    public static bool IsConfigBack { get; private set; }

    public static string GetString(DynamicConfigKeys key)
    {
        string name = Enum.GetName(key) ?? key.ToString();
        if (!s_configDict.TryGetValue(name, out string? value))
        {
            value = GetDefaultValue(key);
            s_configDict[name] = value;
        }

        return value;
    }

    /// <summary>0 for an empty value, and for one that is no number.</summary>
    public static int GetInt(DynamicConfigKeys key) =>
        int.TryParse(GetString(key), NumberStyles.Integer, CultureInfo.InvariantCulture, out int number) ? number : NoNumber(key, "int");

    public static long GetLong(DynamicConfigKeys key) =>
        long.TryParse(GetString(key), NumberStyles.Integer, CultureInfo.InvariantCulture, out long number) ? number : NoNumber(key, "long");

    /// <summary>True for "1", <paramref name="defaultValue"/> for an empty value, and false for any other.</summary>
    public static bool GetBool(DynamicConfigKeys key, bool defaultValue = true) =>
        GetString(key) is { Length: > 0 } text ? text == "1" : defaultValue;

    public static string GetDefaultValue(DynamicConfigKeys key)
    {
        if (DynamicConfigDefaults.Of(key) is { } value) return value;
        Debug.LogWarning("[DynamicConfig] No default value for key: " + key);
        return "";
    }

    /// <summary>A routine: loads the table, and with or without it applies the settings and announces them.</summary>
    public static IEnumerator LoadConfig()
    {
        IsConfigBack = false;
        yield return ConfigCenterMgr.Instance.RequestConfig<ClientGeneralConfigAry>(ConfigKeys.ClientGeneral, table =>
        {
            foreach (ClientGeneralConfig row in table.Ary)
                if (row.Key.Length > 0) s_configDict[row.Key] = row.Value;
            IsConfigBack = true;
        });
        SetupConfig();
    }

    public static void SetupConfig()
    {
        DownloadHelper.TrimCache(GetLong(DynamicConfigKeys.MaximumAvailableDiskSpace));
        AssetBundleLoader.ProgressTimeout = GetInt(DynamicConfigKeys.AssetBundleProgressTimeout);
        EventCenter.Invoke(EventNames.OnSetupDynamicConfig);
    }

    /// <summary>Gives a setting a value as a row of the table would.</summary>
    internal static void Put(DynamicConfigKeys key, string value) => s_configDict[key.ToString()] = value;

    [WarmUp]
    private static void WarmUp() => _ = Enum.GetName(DynamicConfigKeys.AssetBundleProgressTimeout);

    private static int NoNumber(DynamicConfigKeys key, string kind)
    {
        if (GetString(key).Length > 0) Debug.LogError($"[DynamicConfig] Parse {kind} failed. Key: {key}");
        return 0;
    }
}
