namespace Tidewarden.Client;

/// <summary>The season pass.</summary>
public sealed class PassMgr : ComponentSingleton<PassMgr>
{
    /// <summary>The season's levels have come.</summary>
    public bool HasLevels { get; internal set; }

    public PassRuntimeData Data { get; } = new();

    public void InitMgr(ActDataPass activity)
    {
    }
}

/// <summary>How far the player is in the season.</summary>
public sealed class PassRuntimeData
{
    public bool HaveRewardToCliam { get; internal set; }
}
