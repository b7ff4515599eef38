namespace Tidewarden.Client;

/// <summary>Videos offered at certain moments of play.</summary>
public sealed class SceneSubsidyMgr : ComponentSingleton<SceneSubsidyMgr>
{
    public void RefreshRepairBuildingIndex()
    {
    }
}
