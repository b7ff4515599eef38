namespace Tidewarden.Client;

/// <summary>
/// Items that glide together when one of them is switched off. The child "Grid" lays out empty cells; the items stand under
/// "Content" and follow theirs.
/// </summary>
public sealed class TweenableGrid : Component
{
    /// <summary>Switched off and copied.</summary>
    [Bound] private Node _itemPrefab = null!;
    [Bound] private float _tweenDuration = 0.5f;
    [Bound] private Ease _tweenEase = Ease.Linear;

    private readonly List<(Node Cell, Node Holder, Node Item)> _slots = [];
    private Node _contentTrans = null!, _gridTrans = null!;

    /// <summary>Shows so many items, one a frame, and has each filled with its index.</summary>
    public IEnumerator InitContent(int itemCount, Action<Node, int> setItemAction)
    {
        // The cell goes first: an item without one starts no glide.
        foreach ((Node cell, _, Node item) in _slots.Skip(itemCount))
        {
            cell.SetActive(false);
            item.SetActive(false);
        }
        for (int i = 0; i < itemCount; i++)
        {
            if (i == _slots.Count) AddSlot(i);
            _slots[i].Cell.SetActive(true);
        }

        for (int i = 0; i < itemCount; i++)
        {
            yield return null;
            Layout.RebuildNow(Node);
            (Node cell, Node holder, Node item) = _slots[i];
            Tween.StopAll(holder);
            holder.LocalPosition = PlaceOf(cell);
            item.SetActive(true);
            setItemAction(item, i);
        }
    }

    public void OnItemDisable(int index)
    {
        if (!IsRunning || !Node.ActiveInTree || index < 0 || index >= _slots.Count || !_slots[index].Cell.Active) return;
        _slots[index].Cell.SetActive(false);
        Run(Glide());
    }

    protected override void Awake()
    {
        _contentTrans = Node.Find("Content")!;
        _gridTrans = Node.Find("Grid")!;
        _itemPrefab.SetActive(false);
    }

    private void AddSlot(int index)
    {
        Node cell = new($"{index}", _gridTrans, active: false), holder = new($"{index}", _contentTrans);
        holder.EnsureRect().Size = cell.EnsureRect().Size = _itemPrefab.EnsureRect().Size;
        Node item = _itemPrefab.Copy(holder);
        item.Add<TweenableGridItem>().Init(this, index);
        _slots.Add((cell, holder, item));
    }

    // Not a place in the world: the window may move or grow meanwhile.
    private Vector3 PlaceOf(Node cell) => _contentTrans.ToLocal(cell.Position);

    private IEnumerator Glide()
    {
        using Hold hold = Hold.Input();
        yield return null;
        Layout.RebuildNow(Node);
        Tween? last = null;
        foreach ((Node cell, Node holder, _) in _slots)
        {
            Tween.StopAll(holder);
            last = holder.MoveLocalTo(PlaceOf(cell), _tweenDuration).Eased(_tweenEase);
        }
        yield return last;
    }
}

/// <summary>Tells its grid when its item is switched off.</summary>
public sealed class TweenableGridItem : Component
{
    private TweenableGrid? _grid;
    private int _index;

    public void Init(TweenableGrid grid, int index)
    {
        _grid = grid;
        _index = index;
    }

    protected override void OnDisable()
    {
        if (!Node.Active) _grid.Alive()?.OnItemDisable(_index);
    }
}
