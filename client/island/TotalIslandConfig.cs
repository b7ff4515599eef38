namespace Tidewarden.Client;

/// <summary>The tables of all islands.</summary>
public sealed class TotalIslandConfig;
