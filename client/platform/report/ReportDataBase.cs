using System.Globalization;

namespace Tidewarden.Client;

/// <summary>One line for the data centre: a header of 13 fields that all share, then the record's own, with "|" between them.</summary>
public class ReportDataBase(string tableName)
{
    private static string? s_deviceModelAndOperatingSystem;

    static ReportDataBase() => World.Resetting += () => s_deviceModelAndOperatingSystem = null;

    public static string DeviceModelAndOperatingSystem =>
        s_deviceModelAndOperatingSystem ??= $"{Device.Facts.Model.Replace(',', '.')}/{Device.Facts.System}";

    public string GetCommonHeaderString() => Join(
        tableName, ServerHostConfig.GetPlatformText(), Utils.GetDate("yyyyMMdd"), UserData.ServerTime, Utils.GetPlatformFolder(),
        Global.userData.channel, Global.Version, DeviceModelAndOperatingSystem, NativeInterface.deviceUniqueIdentifier, "0.0.0.0",
        Config.TimeZone, LanguageController.GetCurrentServerLanguageKey(), Global.userData.Country) + "|";

    public virtual string FormatContent() => "";

    /// <summary>The six fields with which the records of a player's actions begin.</summary>
    protected static string PlayerBlock() => Join(
        Global.userData.uid, Global.IsGuest, GameGeneralMiniLogicMgr.Instance?.IsInSubscription == true, Global.islandData.islandId,
        Global.userData.Star.Value, MyChatMgr.Instance?.Sex == false ? "M" : "F");

    /// <summary>Flags are written as 1 and 0, enumerations as their numbers.</summary>
    protected static string Join(params object?[] fields) => string.Join('|', fields.Select(field => field switch
    {
        bool flag => flag ? "1" : "0",
        Enum value => value.ToString("D"),
        _ => Convert.ToString(field, CultureInfo.InvariantCulture),
    }));
}
