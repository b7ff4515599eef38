using System.Globalization;

namespace Tidewarden.Client;

/// <summary>The client as the program sees it.</summary>
public static class GameClient
{
    // With the device's number format a request might hold a decimal comma. Texts for the player use the format of their language.
    static GameClient() => CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;

    /// <summary>Where the game server listens, ending in "/".</summary>
    public static string ServerAddress { get; private set; } = "";

    /// <summary>Begins, on other threads, what the first frames need and that does not touch the world.</summary>
    public static void WarmUp() => Engine.WarmUp.Begin(typeof(GameClient).Assembly);

    /// <summary>Opens the start scene in an empty world whose data folder has been named.</summary>
    public static void Start(string serverAddress)
    {
        ServerAddress = serverAddress;
        GameScenes.Define();
        StartScene.QuitIfItFails(Scenes.Load(GameScenes.Start));
    }
}
