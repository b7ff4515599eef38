namespace Tidewarden.Client;

/// <summary>Runs a raid.</summary>
public sealed class StealController : Component
{
    /// <summary>Prepares the round of a spin's result; false when that names no islands.</summary>
    public bool Initialize(JsonNode? data, int multiple) => data.HasKey("stealTarget");
}
