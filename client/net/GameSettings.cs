namespace Tidewarden.Client;

/// <summary>The server environment that a build talks to.</summary>
public enum GameTargetPlatform { None, Wg, Pre, QA, Release, QALive, Max }

/// <summary>The variant of the product.</summary>
public enum SubPlatform { None = 0, Brackenhold = 2 }

/// <summary>The settings of this build.</summary>
public sealed class GameSettings : PlainSingleton<GameSettings>
{
    public GameTargetPlatform TargetPlatform = GameTargetPlatform.Wg;
    public string Version = "1.0.0";
    public int versionCode = 1;
    public int BuildNumber = 1;
    public SubPlatform subPlatform;
    public string PackageName = "com.corvane.tidewarden";

    /// <summary>32 lower-case hex digits; the game server must have the same.</summary>
    public string SymKey = ServerDefaults.BuiltInKey;
}
