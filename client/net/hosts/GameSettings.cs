namespace Tidewarden.Client;

/// <summary>The server environment that a build talks to.</summary>
public enum GameTargetPlatform { None, Wg, Pre, QA, Release, QALive, Max }

/// <summary>The variant of the product.</summary>
public enum SubPlatform { None = 0, Brackenhold = 2 }

/// <summary>The settings of this build.</summary>
public sealed class GameSettings : PlainSingleton<GameSettings>
{
    public GameTargetPlatform TargetPlatform = GameTargetPlatform.Release;
    public string Version = ServerDefaults.Version;
    public int versionCode = 2;
    public int BuildNumber = 1;
    public SubPlatform subPlatform;
    public string PackageName = "com.corvane.tidewarden";

    /// <summary>32 lower-case hex digits; the game server must have the same.</summary>
    public string SymKey = ServerDefaults.BuiltInKey;

    /// <summary>The game server must have the same.</summary>
    public string InviteSignWord = ServerDefaults.InviteSignWord;

    /// <summary>Ten digits and a word; the game server must have the same.</summary>
    public string DungeonKey = ServerDefaults.DungeonKey;

    /// <summary>30 ASCII characters; the game server must have the same.</summary>
    public string ChatKey = ServerDefaults.ChatKey;

    /// <summary>Ends in "/api". Null takes the one of the server that the program was started with; empty keeps the statistics silent.</summary>
    public string? PlatformServiceAddress;

    /// <summary>Tried in turn. Empty takes the server that the program was started with.</summary>
    public IReadOnlyList<string> ProductionHosts = [];

    public string PlatformAppId = ServerDefaults.PlatformAppId;

    /// <summary>32 lower-case hex digits; the platform service must have the same.</summary>
    public string PlatformAppSecret = ServerDefaults.PlatformAppSecret;

    /// <summary>Of the text-message and wallet gateway, and of the bank and point-card gateway. Null takes the server's stand-in.</summary>
    public string? SmsGatewayHost, BankGatewayHost;

    public GatewayAccount GatewayAccount = new();

    /// <summary>Places for ads, each 32 lower-case hex digits. Any host but the production's takes the second pair.</summary>
    public string RewardedAdUnit = "119baaa335f1b28ad9798ca3061b363b", InterstitialAdUnit = "a2ead173d08f63e42c05132e182d6bf1";
    public string DevelopRewardedAdUnit = "a79cd967fb9247b8712780681dc721ab", DevelopInterstitialAdUnit = "cccf4f3cdebf17ca5e51b29aa9931ea6";

    private string _customServerHost = "";

    public bool IsWgDevEnv => TargetPlatform == GameTargetPlatform.Wg;
    public bool IsQAEnv => TargetPlatform == GameTargetPlatform.QA;
    public bool IsReleaseEnv => TargetPlatform == GameTargetPlatform.Release;
    public bool IsBrackenhold => subPlatform == SubPlatform.Brackenhold;
    public bool IsUsingProductionHost => GetInUseServerHost() == ServerHostConfig.GetProductionHost();

    public string GetInUseServerHost() => _customServerHost != "" ? _customServerHost : GetHostByPlatform();

    public string GetPlatformServiceAddress() =>
        PlatformServiceAddress ?? (GameClient.ServerAddress == "" ? "" : GameClient.ServerAddress + ServerDefaults.PlatformPath);

    public string GetHostByPlatform()
    {
        if (TargetPlatform == GameTargetPlatform.Pre) return ServerHostConfig.GetPreHost();
        if (IsReleaseEnv) return ServerHostConfig.GetProductionHost();
        if (!IsWgDevEnv) Debug.LogError("unhandle game platform:", TargetPlatform);
        return ServerHostConfig.GetWgHost();
    }

    /// <summary>HTTPS, unless the host names a scheme of its own, as the local server does.</summary>
    public string GetServerUrl()
    {
        string host = GetInUseServerHost().TrimEnd('/');
        string scheme = host.Contains("://") ? "" : "https://";
        return $"{scheme}{host}/{ServerHostConfig.GetCGIBasePath()}";
    }

    /// <summary>Sends all further requests to the host in use.</summary>
    public void SetupCgi() => Global.CgiBaseUrl = GetServerUrl();

    /// <summary>An empty one gives the choice back to <see cref="TargetPlatform"/>.</summary>
    public void SetCustomServerHost(string? host)
    {
        _customServerHost = host ?? "";
        SetupCgi();
    }
}
