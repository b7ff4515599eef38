namespace Tidewarden.Client;

/// <summary>Knows the clouds that lie over the pages of the chart, and which of them show.</summary>
public sealed class UIMapAerialViewCoverCloud : Component
{
    private readonly Dictionary<int, Node?> _dicSceneCloud = [];

    public void AddThemeSceneCloud(int themeId, Node? obj) => _dicSceneCloud[themeId] = obj;

    /// <summary>Only the pages beyond this one stay covered.</summary>
    public void SetCloudGroupOpenState(int sceneId)
    {
        foreach ((int themeId, Node? cloud) in _dicSceneCloud) cloud.Alive()?.SetActive(themeId > sceneId);
    }
}
