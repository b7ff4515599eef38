namespace Tidewarden.Client;

/// <summary>The small features of the main screen that have no manager of their own.</summary>
public sealed class GameGeneralMiniLogicMgr : ComponentSingleton<GameGeneralMiniLogicMgr>
{
    public bool IsInSubscription { get; set; }
}
