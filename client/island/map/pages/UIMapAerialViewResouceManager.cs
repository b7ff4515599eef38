namespace Tidewarden.Client;

/// <summary>Loads the chart's pages around the one that is shown, and keeps them until the chart closes. Only near ones are switched on.</summary>
public sealed class UIMapAerialViewResouceManager : Component
{
    private const float ProgressSeconds = 0.3f, IndicatorDelay = 0.5f;
    private const int PageHeight = MapConstDefine.ThemeDesignHeight;

    [Bound] private Rect _objIslandIconsRoot = null!;
    [Bound] private Node _islandContainer = null!;
    [Bound] private Template _waveTemplate = null!;
    [Bound] private Template _shipTemplate = null!;
    [Bound] private Template _dolphinTemplate = null!;
    [Bound] private Template _landmarkTemplate = null!;
    [Bound] private UIMapAerialViewCoverCloud _coverCloud = null!;

    /// <summary>For a page that is late while no curtain is drawn.</summary>
    [Bound] private Node _loadingMark = null!;

    private readonly AssetsBundleRequestHolder _assetsBundleRequestHolder = new();
    private readonly Dictionary<int, Node> _islandContainerDic = [];
    private readonly Dictionary<int, Routine> _loads = [];
    private int _miniTheme, _maxTheme;

    public event Action? PassCompleted;

    /// <summary>The roots of the loaded pages.</summary>
    public Dictionary<int, Node> IslandThemeDic { get; } = [];

    public int CurrentShowScene { get; set; }

    private static MapDataManager Data => MapDataManager.Instance;

    public static IEnumerator DelayShowLoading() =>
        Utils.DelayInvoke(static () => Global.Camera?.Cloud.ShowLoading(true), IndicatorDelay);

    /// <summary>A routine: puts the player's page on the screen and loads it with its neighbours. With one missing it never ends.</summary>
    public IEnumerator LoadSceneAssetBundles(bool isNewIsland)
    {
        _miniTheme = Data.MinThemeId;
        _maxTheme = Data.MaxThemeId;
        for (int theme = _maxTheme; theme >= 1; theme--)
        {
            Node container = _islandContainer.Copy(_objIslandIconsRoot.Node);
            _islandContainerDic[theme] = container;
            container.Name = $"Page{theme}";
            container.Rect!.AnchoredPosition = new Vector2(0, (theme - 1) * PageHeight);
            container.SetActive(true);
        }

        int scene = MapUtil.GetSceneNumFromIslandNum(Data.CurrentIslandId);
        CurrentShowScene = scene;
        bool isPlot = isNewIsland && Data.CurrentIslandId == MapConstDefine.TriggerPlotIslandId;
        bool crossesEdge = isNewIsland && scene != MapUtil.GetSceneNumFromIslandNum(Data.CurrentIslandId + 1);
        float offset = isPlot
            ? (MapConstDefine.TriggerPlotThemeId - 1) * PageHeight - Math.Max(0, Screen.Height * 640 / Screen.Width - PageHeight)
            : (scene - (crossesEdge ? 0.5f : 1)) * PageHeight;
        _objIslandIconsRoot.AnchoredPosition = new Vector2(0, -offset);

        Debug.Log($"UIMapAerialView:Theme from {_miniTheme} to {_maxTheme}");
        yield return LoadAround(scene, isPlot ? 2 : 1, isPlot);
    }

    /// <summary>A routine: one pass over the pages that are missing, one after the other. A page that is on its way is waited for.</summary>
    public IEnumerator InitIslandBundles(int currentSceneId, int preNum, int nextNum, bool isTriggerPolot)
    {
        foreach (int theme in ThemesOf(currentSceneId, preNum, nextNum).Where(theme => !IslandThemeDic.ContainsKey(theme)))
        {
            if (_loads.GetValueOrDefault(theme) is not { IsDone: false })
            {
                string archive = AssetBundleManager.GetSceneAsset(theme).MapAerailViewAssetBundleName;
                _loads[theme] = Run(_assetsBundleRequestHolder.Load(archive, "ThemeRes", (page, id) => Lay(page, id, isTriggerPolot), theme));
            }

            yield return _loads[theme];
        }

        MapUtil.ToggleTextVisiblity(true);
        MapUtil.InitIslandColor();
        PassCompleted?.Invoke();
    }

    /// <summary>A routine: waits for these pages, and shows on the curtain how far they are.</summary>
    public IEnumerator LoadProgress(int[] themes)
    {
        while (!themes.All(IslandThemeDic.ContainsKey))
        {
            float loaded = 0;
            _assetsBundleRequestHolder.LoopItemDo(load => loaded += load.Progress);
            if (Global.Camera?.Cloud is { Visible: true } cover && loaded > 0)
                cover.Progress = loaded / (IslandThemeDic.Count + 1);
            yield return Wait.Seconds(ProgressSeconds);
        }
    }

    /// <summary>A routine: makes the next page, or the one before, the shown one.</summary>
    public IEnumerator LoadNextTheme(bool downStatus)
    {
        int target = CurrentShowScene + (downStatus ? 1 : -1);
        if (!IslandThemeDic.ContainsKey(target))
        {
            Routine indicator = Run(ShowWaiting());
            try
            {
                yield return LoadAround(target, 1, isPlot: false);
            }
            finally
            {
                indicator.Stop();
                _loadingMark.Alive()?.SetActive(false);
                Global.Camera?.Cloud.ShowLoading(false);
            }
        }

        SetThemeActiveStateSafe(target, active: true);
        CurrentShowScene = target;
    }

    /// <summary>Makes any page the shown one, at once. What is missing of it and its neighbours comes in the background.</summary>
    public void ShowAround(int theme)
    {
        CurrentShowScene = theme;
        foreach (int loaded in IslandThemeDic.Keys) SetThemeActiveStateSafe(loaded, Math.Abs(loaded - theme) <= 1);
        Run(InitIslandBundles(theme, 1, 1, isTriggerPolot: false));
    }

    /// <param name="delId">The page that was shown before the turn.</param>
    public void ThemeShowHideHander(bool downStatus, int delId)
    {
        ShowTheme(downStatus, delId);
        HideTheme(downStatus, delId);
    }

    public void ShowTheme(bool downStatus, int delId) =>
        ShowThemeHander(downStatus ? Math.Min(_maxTheme, delId + 2) : Math.Max(_miniTheme, delId - 2));

    public void HideTheme(bool downStatus, int delId)
    {
        int edge = downStatus ? _miniTheme : _maxTheme;
        int behind = downStatus ? Math.Max(delId - 1, edge) : Math.Min(delId + 1, edge);
        if (behind == edge || !IslandThemeDic.ContainsKey(behind)) return;
        SetThemeActiveStateSafe(behind, active: false);
        SetThemeActiveStateSafe(edge, active: false);
    }

    public void ShowThemeHander(int preSceneId)
    {
        if (IslandThemeDic.ContainsKey(preSceneId)) SetThemeActiveStateSafe(preSceneId, active: true);
        else Run(InitIslandBundles(preSceneId, 0, 0, isTriggerPolot: false));
    }

    public void SetThemeActiveStateSafe(int sceneId, bool active) => IslandThemeDic.GetValueOrDefault(sceneId).Alive()?.SetActive(active);

    public void AddLandMark(int sceneId, bool isTriggerPolot)
    {
        if (sceneId != (isTriggerPolot ? MapConstDefine.TriggerPlotThemeId : Data.MaxThemeId)) return;
        _landmarkTemplate.Instantiate(IslandThemeDic[sceneId]).Rect!.AnchoredPosition =
            sceneId == MapConstDefine.TriggerPlotThemeId ? new Vector2(-40, 242) : new Vector2(210, 408);
    }

    protected override void OnDestroy()
    {
        _assetsBundleRequestHolder.Destroy();
        IslandThemeDic.Clear();
    }

    private int[] ThemesOf(int middle, int before, int after) =>
        [.. Enumerable.Range(middle - before, before + after + 1).Where(theme => theme >= 1 && theme <= _maxTheme)];

    private IEnumerator LoadAround(int theme, int ahead, bool isPlot)
    {
        Run(InitIslandBundles(theme, 1, ahead, isPlot));
        return LoadProgress(ThemesOf(theme, 1, ahead));
    }

    private IEnumerator ShowWaiting()
    {
        yield return DelayShowLoading();
        _loadingMark.SetActive(true);
    }

    private void Lay(Node page, int theme, bool isPlot)
    {
        var resources = page.Require<UIMapAerialViewThemeRes>();
        resources.Initialize(theme);
        resources.InitView(_waveTemplate, _shipTemplate, _dolphinTemplate);
        IslandThemeDic[theme] = page;
        page.SetParent(_islandContainerDic[theme]);
        Data.AddIslandGroup(resources.Islands!.GetBelow<UIMapAerialViewIslandsGroup>()!);
        AddLandMark(theme, isPlot);
        _coverCloud.AddThemeSceneCloud(theme, resources.CloudDisperseRoot);
        _coverCloud.SetCloudGroupOpenState(MapUtil.GetSceneNumFromIslandNum(Data.CurrentIslandId));
    }
}
