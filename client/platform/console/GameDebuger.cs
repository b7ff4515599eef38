namespace Tidewarden.Client;

/// <summary>The debug console.</summary>
public sealed class GameDebuger : PlainSingleton<GameDebuger>
{
    public void CreateDebugButton() { }

    public static bool ExcuteCommand(string line) => false;
}
