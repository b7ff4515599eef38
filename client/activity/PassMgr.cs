namespace Tidewarden.Client;

/// <summary>The season pass.</summary>
public sealed class PassMgr : ComponentSingleton<PassMgr>
{
    /// <summary>The season's levels have come.</summary>
    public bool HasLevels { get; internal set; }
}
