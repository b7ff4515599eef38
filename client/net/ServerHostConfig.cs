namespace Tidewarden.Client;

/// <summary>The hosts of the game server.</summary>
public static class ServerHostConfig
{
    /// <summary>The product's word in report lines.</summary>
    public static string GetPlatformText() => "tide_warden";
}
