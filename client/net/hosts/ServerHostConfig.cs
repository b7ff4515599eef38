namespace Tidewarden.Client;

public enum HostEnvironment { Wg, Pre, Production }

/// <summary>How the parts of a debug server's address are joined.</summary>
public enum ServerHostConcatScheme { None, Port, Path, Domain, Max }

/// <summary>An entry of the debug server list.</summary>
public sealed record ServerHostNode(string Host, ServerHostConcatScheme Scheme);

/// <summary>The hosts of the game server.</summary>
public static class ServerHostConfig
{
    private static PlatformServerConfig? s_platformServer;

    static ServerHostConfig() => World.Resetting += () => s_platformServer = null;

    /// <summary>Chosen at the first use, for the whole run.</summary>
    public static PlatformServerConfig PlatformServer =>
        s_platformServer ??= IsBrackenhold ? new PlatformServerConfig_Brackenhold() : new PlatformServerConfig_Tidewarden();

    private static bool IsBrackenhold => Global.IsCorvanePlatform && GameSettings.Instance.IsBrackenhold;

    public static string GetWgHost() => PlatformServer.WgHost;

    public static string GetPreHost() => PlatformServer.PreHost;

    public static string GetProductionHost() => PlatformServer.ProductionHost;

    public static string GetCGIBasePath() => PlatformServer.CgiPath;

    public static int GetOptionalHostCount() => PlatformServer.OptionalHostCount;

    public static HostEnvironment GetHostEnvironment()
    {
        string host = GameSettings.Instance.GetInUseServerHost();
        return PlatformServer.IsProductionHost(host) ? HostEnvironment.Production
            : host == GetPreHost() ? HostEnvironment.Pre
            : HostEnvironment.Wg;
    }

    /// <summary>Goes on to the next production host, after the last to the first.</summary>
    public static void MoveToNextHost()
    {
        PlatformServer.MoveHostIndex();
        GameSettings.Instance.SetupCgi();
    }

    /// <summary>The product's word in report lines.</summary>
    public static string GetPlatformText() => Global.platform switch
    {
        Platform.Corvane => IsBrackenhold ? "brackenhold" : "tide_warden",
        Platform.Zarir => "tide_warden_zarir",
        Platform.Tencent => "tide_warden_tencent",
        _ => "",
    };
}
