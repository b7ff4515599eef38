namespace Tidewarden.Client;

/// <summary>Videos offered at certain moments of play.</summary>
public sealed class SceneSubsidyMgr : ComponentSingleton<SceneSubsidyMgr>
{
    public void RefreshRepairBuildingIndex()
    {
    }

    public bool IsTriggerAble(string scene) => false;

    public SceneSubsidyData GetSceneData(string scene) => new();

    /// <summary>Shows the scene's offer; the callback is told whether it was cancelled, and whether it succeeded.</summary>
    public void Trigger(string scene, Action<bool, bool>? callback, bool isAuto, string extraReportParam) => callback?.Invoke(false, false);

    public void TryTriggerNoEnergyScene()
    {
    }
}

/// <summary>The terms of one such moment.</summary>
public sealed class SceneSubsidyData
{
    public int GetIntExtraParam() => 0;
}
