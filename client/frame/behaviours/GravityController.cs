namespace Tidewarden.Client;

/// <summary>Only marks its node.</summary>
public sealed class GravityController : Component;
