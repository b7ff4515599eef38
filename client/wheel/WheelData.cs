namespace Tidewarden.Client;

/// <summary>The wheel as the server last described it.</summary>
public sealed class WheelData
{
    public void Parse(JsonNode? json)
    {
    }
}
