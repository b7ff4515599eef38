namespace Tidewarden.Client;

/// <summary>Upgrades and repairs of the player's buildings.</summary>
public sealed class BuildMgr : ComponentSingleton<BuildMgr>
{
    /// <summary>How many building steps the player's coins would buy.</summary>
    public int CanBuildNum { get; internal set; }

    public void CalculateBuildNum() { }

    public void Show() { }
}
