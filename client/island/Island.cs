namespace Tidewarden.Client;

/// <summary>An island in the scene.</summary>
public sealed class Island : Component;
