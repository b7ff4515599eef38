namespace Tidewarden.Client;

/// <summary>Tells the player of friends who were overtaken in stars.</summary>
public sealed class BeyondFriendController : PlainSingleton<BeyondFriendController>
{
    public void ShowBeyondFriendRank()
    {
    }
}
