namespace Tidewarden.Client;

/// <summary>The tables of all islands.</summary>
public sealed class TotalIslandConfig
{
    public int MinPlanetConfId { get; set; } = 1;

    public int MaxPlanetConfId { get; set; } = int.MaxValue;
}
