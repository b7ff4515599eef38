namespace Tidewarden.Client;

/// <summary>The client as the program sees it.</summary>
public static class GameClient
{
    /// <summary>Where the game server listens, ending in "/".</summary>
    public static string ServerAddress { get; private set; } = "";

    /// <summary>Opens the start scene in an empty world whose data folder has been named.</summary>
    public static void Start(string serverAddress)
    {
        ServerAddress = serverAddress;
        GameScenes.Define();
        Scenes.Load(GameScenes.Start);
    }
}
