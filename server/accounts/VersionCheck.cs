namespace Tidewarden.Server;

/// <summary>The first request of every client: where things are, and whether it is new enough.</summary>
internal sealed class VersionCheck : Feature
{
    private const string ReportPath = "report/data";

    [Path("appUpdate/check/", Access.Public)]
    public Reply Check(Caller caller)
    {
        Tables.Refresh();
        return Ok().Beside(new JsonObject
        {
            ["version"] = Game.Options.NewestVersion,
            ["newVersion"] = Game.Options.NewestVersion,
            ["minVersion"] = Game.Options.OldestVersion,
            ["update_url"] = "",
            ["update_msg"] = "",
            ["comment_url"] = "",
            ["fbTili"] = 0,
            ["showFbTili"] = 0,
            ["isReview"] = 0,
            ["enableEn"] = Game.Options.Encrypt,
            ["cgi"] = caller.WebAddress(ServerDefaults.CgiPath),
            ["shareCgi"] = caller.WebAddress(ServerDefaults.CgiPath),
            ["cdnRoot"] = caller.WebAddress(ContentHost.Root),
            ["confCDNRoot"] = caller.WebAddress(ContentHost.Root),
            ["reportApi"] = caller.WebAddress(ServerDefaults.CgiPath + ReportPath),
            ["i18nVersionLocal"] = Tables.LocalisationRecord,
        });
    }

    /// <summary>Clients need somewhere to send their usage reports. This server keeps none of them.</summary>
    [Path(ReportPath, Access.Public)]
    public static Reply Report() => Ok();
}
