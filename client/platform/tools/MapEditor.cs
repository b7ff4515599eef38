namespace Tidewarden.Client;

/// <summary>Rolls the sea chart's islands about a horizontal axis, to try their angles. It shows the pages that are on the device.</summary>
public sealed class MapEditor : Component
{
    private const float PointsPerUnit = 24;

    [Bound] public Node worldRoot = null!;

    /// <summary>The island that is on top, from 1; it may lie between two.</summary>
    [Bound] public float mapIndex = 1;

    [Bound] public float startEulerAngles = 2.600044f;
    [Bound] public float perEulerAngles = 9.6154f;

    [Bound] private float _radius;
    [Bound] private Slider _indexSlider = null!;
    [Bound] private Text _angleText = null!;

    private readonly AssetsBundleRequestHolder _pages = new();
    private float mRotation;

    /// <summary>Degrees.</summary>
    public float rotation
    {
        get => mRotation;
        set
        {
            if (value == mRotation) return;
            mRotation = value;
            worldRoot.LocalEuler = new Vector3(value, 0, 0);
        }
    }

    protected override void Awake()
    {
        (_indexSlider.Min, _indexSlider.Max) = (1, 2);
        _indexSlider.SetSilently(mapIndex);
        _indexSlider.Changed += Show;
        Show(mapIndex);
        Run(LoadPages());
    }

    protected override void OnDestroy() => _pages.Destroy();

    private float AngleOf(float index) => startEulerAngles + (index - 1) * perEulerAngles;

    private void Show(float index)
    {
        mapIndex = index;
        rotation = -AngleOf(index);
        _angleText.Value = FormattableString.Invariant($"Island {index:0.00}, turned by {rotation:0.00}°");
    }

    private IEnumerator LoadPages()
    {
        IEnumerable<string> archives = Enumerable.Range(1, int.MaxValue)
            .Select(static page => new SceneAsset(page).MapAerailViewAssetBundleName)
            .TakeWhile(static name => AssetBundleManager.IsPackedAssetBundle(name) || AssetBundleManager.IsCached(name));
        foreach (string archive in archives) yield return _pages.Load(archive, "ThemeRes", PlaceIslands, archive);
    }

    private void PlaceIslands(Node page, string archive)
    {
        page.AllBelow<UIMapAerialViewIsland>().ForEach(Place);
        page.DestroyNow();
    }

    private void Place(UIMapAerialViewIsland island)
    {
        var spoke = new Node($"Island{island.IslandId}", worldRoot) { LocalEuler = new Vector3(AngleOf(island.IslandId), 0, 0) };

        // Lifted, so that the lower half of the picture stays out of the water.
        var site = new Node("Site", spoke) { LocalPosition = new Vector3(island.Node.LocalPosition.X / PointsPerUnit, _radius + 3.5f, 0) };
        site.Add<SpriteRenderer>(picture =>
        {
            picture.Sprite = island.Image.Sprite;
            picture.PointsPerUnit = PointsPerUnit;
            picture.FacesCamera = true;
        });
        _indexSlider.Max = Math.Max(_indexSlider.Max, island.IslandId);
    }
}
