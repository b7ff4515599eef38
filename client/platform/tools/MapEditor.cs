namespace Tidewarden.Client;

/// <summary>Turns a world of islands about its horizontal axis, to try the angles at which a map's islands stand.</summary>
public sealed class MapEditor : Component
{
    private const int IslandsShown = 6;

    [Bound] public Node worldRoot = null!;

    /// <summary>The island that is on top, from 1; it may lie between two.</summary>
    [Bound] public float mapIndex = 1;

    [Bound] public float startEulerAngles = 2.600044f;
    [Bound] public float perEulerAngles = 9.6154f;

    [Bound] private float _radius;
    [Bound] private Slider _indexSlider = null!;
    [Bound] private Text _angleText = null!;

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
        (_indexSlider.Min, _indexSlider.Max) = (1, IslandsShown);
        _indexSlider.SetSilently(mapIndex);
        _indexSlider.Changed += Show;
        Show(mapIndex);
        for (int id = 1; id <= IslandsShown; id++) Run(Place(id));
    }

    private float AngleOf(float index) => startEulerAngles + (index - 1) * perEulerAngles;

    private void Show(float index)
    {
        mapIndex = index;
        rotation = -AngleOf(index);
        _angleText.Value = FormattableString.Invariant($"Island {index:0.00}, turned by {rotation:0.00}°");
    }

    private IEnumerator Place(int id) => IslandOprToolIslandLoader.WithIsland(id, island =>
    {
        var spoke = new Node($"Island{id}", worldRoot) { LocalEuler = new Vector3(AngleOf(id), 0, 0) };
        var site = new Node("Site", spoke) { LocalPosition = new Vector3(id % 2 == 0 ? 7 : -7, _radius, 0), LocalScale = new Vector3(0.8f) };
        Node land = IslandOprToolIslandLoader.Build(island, id, site, [5, 5, 5, 5, 5], new IslandBuildingStatus[Island.BuildingCount])[0];

        // Water is flat, and this world is not.
        foreach (string part in (string[])["Shallows", "Surroundings"]) land.Find(part)?.SetActive(false);
    });
}
