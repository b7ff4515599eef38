namespace Tidewarden.Client;

/// <summary>
/// Loads a figure by name and plays it on its node. Its routines end with the last animation, or with the first round of it if that
/// loops, and at once when the figure cannot be loaded.
/// </summary>
public sealed class DynamicSpine : Component
{
    private readonly List<GameAssetRequest> _loadedAssetList = [];
    private DynamicSpineConfig? _spineConfig;
    private Skeleton? _spineGraphic;
    private int _plays;

    public static DynamicSpine CreateWithParent(Node parent) => new Node(nameof(DynamicSpine), parent) { Layer = parent.Layer }.Add<DynamicSpine>();

    public static IEnumerator PlayWithParent(Node parent, DynamicSpineConfig spineCfg, bool isDestroyOnFinish)
    {
        yield return CreateWithParent(parent).Play(spineCfg, isDestroyOnFinish);
    }

    public static IEnumerator Play(Node go, DynamicSpineConfig spineCfg, bool isDestroyOnFinish)
    {
        var spine = go.GetOrAdd<DynamicSpine>();
        spine.ResetLastSpineOnDifferent(spineCfg);
        yield return spine.Play(spineCfg, isDestroyOnFinish);
    }

    public static IEnumerator PlayCommonRewardSpine(Node go, string spineName) =>
        Play(go, DynamicSpineConfig.CreateByName(spineName), isDestroyOnFinish: false);

    /// <summary>A later play takes over from one that has not ended.</summary>
    public IEnumerator Play(DynamicSpineConfig spineCfg, bool isDestroyOnFinish)
    {
        _spineConfig = spineCfg;
        int play = ++_plays;
        bool IsOver() => IsDestroyed || play != _plays;

        GameAssetRequest materialLoad = Load<SkeletonMaterial>(spineCfg.materialPath);
        yield return materialLoad;
        if (IsOver() || Take<SkeletonMaterial>(materialLoad, spineCfg.materialPath) is not { } material) yield break;
        GameAssetRequest dataLoad = Load<SkeletonData>(spineCfg.skelDataPath);
        yield return dataLoad;
        if (IsOver() || Take<SkeletonData>(dataLoad, spineCfg.skelDataPath) is not { } data) yield break;
        yield return Wait.EndOfFrame;
        if (IsOver()) yield break;

        Skeleton graphic = Build(data, material);
        SkeletonPlay? first = graphic.Play(spineCfg.startAnimationName, spineCfg.isStartLoop);
        spineCfg.OnPlay();
        yield return first;
        foreach (SpineAnimationNode next in spineCfg.followUpClipList)
        {
            if (IsOver()) yield break;
            yield return graphic.Play(next.name, next.isLoop);
        }
        if (isDestroyOnFinish && !IsOver()) Node.Destroy();
    }

    public void ResetLastSpineOnDifferent(DynamicSpineConfig curCfg)
    {
        if (_spineConfig is not null && _spineConfig.skelDataPath != curCfg.skelDataPath) ClearSpineSetting();
    }

    public void ClearSpineSetting()
    {
        _spineGraphic?.Data = null;
        _spineGraphic?.Enabled = false;
    }

    protected override void Awake()
    {
        _spineGraphic = Node.Get<Skeleton>();
        ClearSpineSetting();
    }

    protected override void OnDestroy()
    {
        foreach (GameAssetRequest request in _loadedAssetList) request.Unload();
        _loadedAssetList.Clear();
    }

    private static T? Take<T>(GameAssetRequest request, string path) where T : class
    {
        if (request.Error is not null) Debug.LogError("Load spine asset fail:" + path);
        return request.As<T>();
    }

    private GameAssetRequest Load<T>(string path) where T : class
    {
        _loadedAssetList.Add(GameAssets.LoadAsync<T>(path));
        return _loadedAssetList[^1];
    }

    private Skeleton Build(SkeletonData data, SkeletonMaterial material)
    {
        Node.SetActive(true);
        Skeleton graphic = _spineGraphic ??= Node.Add<Skeleton>();
        ClearSpineSetting(); // the same figure once more starts from rest, and does not blend from where it was
        graphic.Animation = "";
        graphic.Data = data;
        graphic.Additive = material.Additive;
        graphic.Color = material.Color;
        graphic.Enabled = true;
        graphic.Fired -= OnAnimationEvent;
        graphic.Fired += OnAnimationEvent;
        return graphic;
    }

    private void OnAnimationEvent(MotionEvent fired) => _spineConfig?.OnAnimationEvent(fired);
}
