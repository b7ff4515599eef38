namespace Tidewarden.Server;

/// <summary>A control command that cannot be carried out. Nothing has changed.</summary>
public sealed class ControlException(string message) : Exception(message);
