namespace Tidewarden.Client;

/// <summary>Asks the player to rate the game.</summary>
public sealed class RatingController : PlainSingleton<RatingController>
{
    public void ShowRatePanel()
    {
    }
}
