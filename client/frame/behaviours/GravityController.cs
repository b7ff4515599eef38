namespace Tidewarden.Client;

/// <summary>Does nothing, and no code asks which nodes have it.</summary>
public sealed class GravityController : Component;
