namespace Tidewarden.Server;

/// <summary>Hears of what signed-in players ask for. Each call is made within the request's transaction, and changes nothing.</summary>
internal interface IRequestWatcher
{
    void Before(Player player);

    /// <summary>Not of a request that was refused.</summary>
    void After(Player player, Endpoint endpoint, Reply reply);
}
