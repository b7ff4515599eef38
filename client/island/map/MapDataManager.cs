namespace Tidewarden.Client;

/// <summary>What the world map knows.</summary>
public sealed class MapDataManager : PlainSingleton<MapDataManager>
{
    public int MinThemeId { get; private set; } = 1;

    public int MaxThemeId { get; private set; } = 9;

    public void InitMapThemeConfig(int maxTheme, int minTheme) => (MaxThemeId, MinThemeId) = (maxTheme, minTheme);
}
