namespace Tidewarden.Play;

/// <summary>The game did not do what a step expected.</summary>
public sealed class PlayFailure(string reason) : Exception(reason);
