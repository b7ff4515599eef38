namespace Quorvel;

/// <summary>Names the app to the platform service.</summary>
public sealed class QuorvelCoreConfig(string appId, string appSecret)
{
    public const string QUORVEL_CORE_CONFIG_RES_NAME = "QuorvelCoreConfig";

    public readonly string appId = appId;
    public readonly string appSecret = appSecret;

    /// <summary>Stands in when the app brings none. It names no app that a service knows.</summary>
    public static QuorvelCoreConfig Fallback { get; set; } = new("quorvel", new string('0', 32));

    public static QuorvelCoreConfig? Load() => QuorvelRuntime.Host.LoadConfig(QUORVEL_CORE_CONFIG_RES_NAME);

    public static async Task<QuorvelCoreConfig?> LoadAsync()
    {
        await Awaiters.NextFrame;
        return Load();
    }

    public override string ToString() => $"{nameof(QuorvelCoreConfig)}(appId: {appId})";
}
