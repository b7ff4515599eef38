namespace Tidewarden.Client;

/// <summary>The puzzle event.</summary>
public sealed class PuzzleMgr : ComponentSingleton<PuzzleMgr>
{
    public PuzzleData Data { get; } = new();
}
