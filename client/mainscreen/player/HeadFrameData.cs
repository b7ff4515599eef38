namespace Tidewarden.Client;

/// <summary>A border around a player's head, with the bar for the stars that goes with it.</summary>
public sealed class HeadFrameData
{
    public int Id { get; init; }

    public string StarNumColorHexString { get; init; } = "9B4217";
}
