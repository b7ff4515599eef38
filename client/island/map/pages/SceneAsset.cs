namespace Tidewarden.Client;

/// <summary>The name of the archive of one theme of the world map.</summary>
public sealed class SceneAsset(int sceneId)
{
    public string MapAerailViewAssetBundleName { get; } = $"map_aerial_view_theme_new_{sceneId}";
}
