namespace Tidewarden.Client;

public enum FriendHelpActionStage { none, show, rotate, prepareToFly, flyToIsland, readyToUse, use, usePause, useUnpause, animFinish }

/// <summary>The cards of a help, and how far their show has come.</summary>
public sealed class FriendHelpAction : ComponentSingleton<FriendHelpAction>
{
    public FriendHelpActionStage CurrentStage { get; set; }
}
