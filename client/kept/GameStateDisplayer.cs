namespace Tidewarden.Client;

/// <summary>Where a developer's overlay would show a state; the shipped game shows none.</summary>
public sealed class GameStateDisplayer : Component
{
    public void Display(GameState state, string name)
    {
    }
}
