namespace Tidewarden.Client;

/// <summary>The islands of one page.</summary>
public sealed class UIMapAerialViewIslandsGroup : Component
{
    private bool _groupIsOpen;

    [Bound] public int SceneId { get; private set; }

    /// <summary>From the top of the page down.</summary>
    [Bound] public UIMapAerialViewIsland[] IslandArr { get; private set; } = [];

    public void SetGroupOpenState(bool open, int currentUserIslandId)
    {
        _groupIsOpen = open;
        InitializeOpenState(currentUserIslandId);
    }

    public bool GetGroupOpenState() => _groupIsOpen;

    public void InitializeOpenState(int currentUserIslandId)
    {
        IterateIslandDoAction(island =>
        {
            // The last island stays the player's current one when it is finished.
            bool isFinished = currentUserIslandId > island.IslandId || currentUserIslandId == island.IslandId && Global.islandData.IsCompleted;
            island.ShowStars(_groupIsOpen && isFinished);
            island.ToggleOpenState(_groupIsOpen && currentUserIslandId >= island.IslandId);
            island.SetTextOpenState(_groupIsOpen);
        });
    }

    public void ToggleTextVisiblity(bool show) => IterateIslandDoAction(island => island.ToggleTextVisiblityOnImageScaleChanged(show));

    public UIMapAerialViewIsland? GetIslandById(int islandId) => Array.Find(IslandArr, island => island.IslandId == islandId);

    public void IterateIslandDoAction(Action<UIMapAerialViewIsland> action) => Array.ForEach(IslandArr, action);

    // A lower island is nearer, and is drawn over the one behind it.
    protected override void Awake()
    {
        IslandArr = [.. IslandArr.OrderByDescending(static island => island.Node.LocalPosition.Y)];
        foreach ((int index, UIMapAerialViewIsland island) in IslandArr.Index()) island.Node.SiblingIndex = index;
    }
}
