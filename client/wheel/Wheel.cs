namespace Tidewarden.Client;

/// <summary>The wheel of the main scene.</summary>
public sealed class Wheel : ComponentSingleton<Wheel>
{
    /// <summary>A spin is running.</summary>
    public bool IsPlaying { get; internal set; }
}
