using System.Text;

namespace Tidewarden.Client;

/// <summary>Sends records to the data centre: once, with no copy kept and no second try.</summary>
public static class ReportHelper
{
    private const string FolderName = "_report";
    private const float TimeoutSeconds = 20;

    private static readonly HashSet<ReportSecondaryModuleID> s_exposuredSet = [];
    private static bool s_enable = true;
    private static string s_DataCenterHost = "";

    static ReportHelper() => World.Resetting += () =>
    {
        s_exposuredSet.Clear();
        (s_enable, s_DataCenterHost) = (true, "");
    };

    public static void Initialize() => Utils.EnsureFolderExist(FolderName);

    /// <summary>Until the version check has named an address, records are dropped.</summary>
    public static void SetReportApi(string url) => s_DataCenterHost = url;

    public static void ParseSwitchInfo(JsonNode? loginJson) => s_enable = loginJson.GetInt("ActivePoint", 1) == 1;

    /// <summary>The callback hears whether the line arrived.</summary>
    public static void ReportToDataCenter(ReportDataBase data, Action<bool>? callback = null)
    {
        if (s_DataCenterHost == "" || CheckReportFilter(data)) callback?.Invoke(false);
        else CoroutineProxy.StartWithoutStop(ReportTask(data, callback));
    }

    /// <summary>True for a record that is dropped: all while reports are off, and an entrance's exposure after its first.</summary>
    public static bool CheckReportFilter(ReportDataBase data) =>
        !s_enable ||
        (data is ReportOptionalData { Action: ReportAction.EntranceExposure } seen && !s_exposuredSet.Add(seen.modules.module2));

    public static string TransformPropId(string? propertyName) => propertyName switch
    {
        PropertyNames.Shell => "1",
        PropertyNames.Heart => "3",
        PropertyNames.Summon => "4",
        PropertyNames.Speaker => "5",
        PropertyNames.Wanted => "6",
        PropertyNames.Energy => "7",
        PropertyNames.Money => "12",
        PropertyNames.Diamond => "13",
        PropertyNames.MiniShield => "15",
        PropertyNames.PowPic => "16",
        PropertyNames.MagicStick => "18",
        PropertyNames.ShotBird => "19",
        _ => "0",
    };

    private static IEnumerator ReportTask(ReportDataBase data, Action<bool>? callback)
    {
        string line = data.GetCommonHeaderString() + data.FormatContent();
        Debug.Log("[ReportHelper] Report content = ", line);

        var form = new Form { ["info"] = Convert.ToBase64String(Encoding.UTF8.GetBytes(line)) };
        using var request = WebRequest.Post(s_DataCenterHost, form.Encode());
        request.Headers["Content-Type"] = Form.ContentType;
        request.Timeout = TimeoutSeconds;
        yield return request.Send();
        callback?.Invoke(request.Succeeded);
    }
}
