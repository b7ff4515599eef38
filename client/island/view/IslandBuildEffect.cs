namespace Tidewarden.Client;

/// <summary>The effects of a building that grows.</summary>
public sealed class IslandBuildEffect : ComponentSingleton<IslandBuildEffect>;
