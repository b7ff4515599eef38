namespace Tidewarden.Client;

/// <summary>
/// What lies beside the course. The template has only places, named like what belongs there: "Rock_Stack (12)" gets a copy of the template
/// "Rock_Stack" while it is near the view.
/// </summary>
public sealed class UnionCompetitionSceneMap : Component
{
    private const int PoolSize = 15;

    [Bound] private Node _mapSceneTemplateRoot = null!;
    [Bound] private Node _transMapSceneAssetsPlaceHolderRoot = null!;

    private readonly Dictionary<string, Node> _dicNameToTemplate = [];
    private readonly Dictionary<string, ObjectPool> _dicObjectPools = [];
    private readonly Dictionary<Node, Node> _dicInstanceCache = [];
    private readonly List<(Node Place, string Template)> _mapSceneAssetsPlaceHolderList = [];
    private UnionCompetitionSceneCamera? _renderCamera;
    private bool _visibleCheckEnalbed;

    /// <summary>The first two words of a name, which underscores divide; "" for a shorter one. What follows a blank does not count.</summary>
    public static string TemplateNameOf(string name) => name.Split(' ')[0].Split('_') is [var first, var second, ..] ? $"{first}_{second}" : "";

    /// <summary>A routine.</summary>
    public IEnumerator Initialize(UnionCompetitionModelMap mapModel, Action<bool>? onInitializeResult)
    {
        onInitializeResult?.Invoke(InitializeTempletes());
        yield break;
    }

    public bool InitializeTempletes()
    {
        foreach (Node template in _mapSceneTemplateRoot.Children)
        {
            string name = TemplateNameOf(template.Name);
            if (name != "") _dicNameToTemplate[name] = template;
            template.SetActive(false);
        }

        return true;
    }

    public void SetRenderCamera(UnionCompetitionSceneCamera camera)
    {
        _renderCamera = camera;
        camera.OnCameraPosChangedEvent += OnCameraPosChanged;
    }

    /// <summary>Whether places are looked at in every frame.</summary>
    public void SetVisibleCheckEnable(bool enabled) => _visibleCheckEnalbed = enabled;

    public void CheckObjectVisible()
    {
        if (_renderCamera is null) return;
        for (int i = 0; i < _mapSceneAssetsPlaceHolderList.Count; i++)
        {
            (Node place, string name) = _mapSceneAssetsPlaceHolderList[i];
            if (_renderCamera.IsWorldToScreenPointInRange(place)) Show(place, name);
            else if (_dicInstanceCache.Remove(place, out Node? copy)) RecycleOneObject(name, copy);
        }
    }

    public void ViewAll()
    {
        foreach ((Node place, string name) in _mapSceneAssetsPlaceHolderList) Show(place, name);
    }

    /// <summary>Null when nothing has that name.</summary>
    public Node? QueryOneObject(string rawName)
    {
        string name = TemplateNameOf(rawName);
        if (!_dicNameToTemplate.TryGetValue(name, out Node? template)) return null;
        if (!_dicObjectPools.TryGetValue(name, out ObjectPool? pool))
            _dicObjectPools[name] = pool = new ObjectPool(template, PoolSize, autoRecycle: false);
        return pool.Retrive();
    }

    public void RecycleOneObject(string rawName, Node obj) => _dicObjectPools.GetValueOrDefault(TemplateNameOf(rawName))?.Recycle(obj);

    protected override void Awake()
    {
        foreach (Node template in _mapSceneTemplateRoot.Children) template.SetActive(false);
        Collect(_transMapSceneAssetsPlaceHolderRoot);
    }

    protected override void OnDestroy()
    {
        _renderCamera?.OnCameraPosChangedEvent -= OnCameraPosChanged;
        foreach (ObjectPool pool in _dicObjectPools.Values) pool.Destroy();
    }

    private void OnCameraPosChanged()
    {
        if (_visibleCheckEnalbed) CheckObjectVisible();
    }

    private void Collect(Node parent)
    {
        foreach (Node child in parent.Children)
        {
            string name = TemplateNameOf(child.Name);
            if (name != "") _mapSceneAssetsPlaceHolderList.Add((child, name));
            Collect(child);
        }
    }

    private void Show(Node place, string name)
    {
        if (_dicInstanceCache.ContainsKey(place) || QueryOneObject(name) is not { } copy) return;
        MapUtil.ResetParentAndTransformToRaw(copy, place);
        _dicInstanceCache[place] = copy;
        copy.SetActive(true);
    }
}
