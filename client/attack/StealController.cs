namespace Tidewarden.Client;

/// <summary>Runs a raid.</summary>
public sealed class StealController : Component;
