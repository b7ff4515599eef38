namespace Tidewarden.Client;

/// <summary>Videos offered at certain moments of play.</summary>
public sealed class SceneSubsidyMgr : ComponentSingleton<SceneSubsidyMgr>
{
    /// <summary>The scenes that have a video to offer.</summary>
    internal HashSet<string> Offered { get; } = [];

    /// <summary>The shop's tips wait for this; there is nothing to ask the server for yet.</summary>
    public bool IsADBoxDataBack => true;

    public bool IsADBoxOpend => ADCFGDict.Count > 0;

    /// <summary>The shop's ad boxes by their ids. "OnADBoxFreshed" tells of a change.</summary>
    public OrderedDictionary<string, ADBoxConfig> ADCFGDict { get; } = [];

    public void RefreshRepairBuildingIndex()
    {
    }

    public bool IsTriggerAble(string scene) => Offered.Contains(scene);

    /// <summary>Such an offer is put aside for later instead of opening a window.</summary>
    public bool IsStorageType(string scene) => scene is "steal" or "attack" or "zhuanpan3";

    public SceneSubsidyData GetSceneData(string scene) => new(scene, ShareType.None, new RewardData());

    /// <summary>A routine: claims an offer's reward after its video or its share.</summary>
    public IEnumerator GetReward(SceneSubsidyData data, bool isShare)
    {
        yield break;
    }

    /// <summary>Shows the scene's offer; the callback is told whether it was cancelled, and whether it succeeded.</summary>
    public void Trigger(string scene, Action<bool, bool>? callback, bool isAuto, string extraReportParam) => callback?.Invoke(false, false);

    public void TryTriggerNoEnergyScene()
    {
    }
}

/// <summary>The terms of one such moment.</summary>
public sealed class SceneSubsidyData(string type, ShareType shareType, RewardData reward)
{
    public string Type => type;

    public RewardData Reward => reward;

    public ShareType GetShareType() => shareType;

    public int GetIntExtraParam() => 0;
}
