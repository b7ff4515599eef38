namespace Tidewarden.Client;

/// <summary>The console's choice of a game server.</summary>
public static class GameCommandCgi
{
    /// <summary>Empty when the build's own host is used.</summary>
    public static string CustomHostOfLocalCache => Prefs.GetString(PrefsKeys.TestCgi);
}
