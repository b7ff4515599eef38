using Tidewarden.Server;

namespace Tidewarden.App;

public static class BuiltInServer
{
    /// <summary>Starts the server that the program brings along, with its database in the data folder and its lines in the game's log.</summary>
    /// <exception cref="ServerStartException">With the line to show.</exception>
    public static GameServer Start(AppOptions options) => GameServer.Start(options.Server with
    {
        DataFolder = Path.Combine(options.DataFolder, "server"),
        ContentFolder = ContentFolders.Root,
        Log = static (level, line) =>
        {
            if (level == ServerLogLevel.Error) Log.Error($"Server: {line}");
            else Log.Warning($"Server: {line}");
        },
    });
}
