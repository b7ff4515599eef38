namespace Tidewarden.Client;

/// <summary>The debug console.</summary>
public sealed class GameDebuger : PlainSingleton<GameDebuger>
{
    public void CreateDebugButton() { }

    public void ExcuteCommand(string line) => Debug.LogWithTag(nameof(GameDebuger), line);
}
