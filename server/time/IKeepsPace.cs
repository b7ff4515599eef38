namespace Tidewarden.Server;

/// <summary>A feature with a life of its own, for which no request waits.</summary>
internal interface IKeepsPace
{
    /// <summary>
    /// Called outside any transaction, by one thread at a time: once a second on the system's clock; on a stepped clock before every
    /// frame of the client and after every control command. It should cost nothing while nothing is due.
    /// </summary>
    void CatchUp();
}
