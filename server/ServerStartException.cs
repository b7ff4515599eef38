namespace Tidewarden.Server;

/// <summary>The server cannot start. The message is one line for the player.</summary>
public sealed class ServerStartException(string message, Exception? inner = null) : Exception(message, inner)
{
    public StartFault Fault { get; init; }
}
