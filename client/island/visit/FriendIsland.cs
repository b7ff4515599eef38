namespace Tidewarden.Client;

/// <summary>Fetches, loads and raises the island that is visited, and sinks it again. The player's own view is never touched.</summary>
public sealed class FriendIsland : Component
{
    private const float RetrySeconds = 3;

    private readonly Listeners _listeners = new();
    private Island _island = null!;
    private IslandLoading? _loading;
    private Routine? _requestDataCoroutine, _showCoroutine, _hideCoroutine;
    private AssetBundleOperation? _operation;

    private static bool IsInView => Global.Camera?.Status == CameraStatus.CheckIsland;

    private bool IsSinking => _hideCoroutine is { IsDone: false };

    /// <summary>An island that is sinking is as good as gone: whoever asks for it again gets it anew.</summary>
    private IslandData? Held => IsSinking ? null : _island.Data;

    [OnLogin(LoginStep.MainScene)]
    internal static void Place() => MainSceneLayout.Place("Common/Scene/FriendIsland", Global.MainScene, MainSceneLayout.VisitSite);

    protected override void Awake()
    {
        Global.friendIsland = _island = Node.GetAbove<Island>()!;
        Run(_island.Hide(false));
    }

    protected override void Start() =>
        _loading = Global.Assets.IslandLoadingPrefab?.Instantiate<IslandLoading>(Global.Canvas?.Scene.Node, active: false);

    protected override void OnEnable()
    {
        _listeners.On<int>(EventNames.ToFriendIsland, ToFriendIsland);
        _listeners.On<int>(EventNames.ToSelfIsland, ToSelfIsland);
        _listeners.On(EventNames.HideFriendIsland, Clear);
    }

    protected override void Update() => _island.HideEffectActive = IsInView;

    protected override void OnDisable() => _listeners.Clear();

    protected override void OnDestroy() => Unload();

    private static IslandData GetSelfIslandData(int islandId)
    {
        var island = new IslandData(Global.userData.BaseData) { islandId = islandId, config = Global.islandConfigs.GetIslandConfig(islandId) };
        for (int slot = 0; slot < island.config?.BuildingNum; slot++)
            island.buildingDataList.Add(new IslandBuildingData { level = island.config.BuildingMaxLevel });
        return island;
    }

    private void ToFriendIsland(int uid)
    {
        CoroutineProxy.Start(Global.Camera!.Play(CameraStatus.CheckIsland));
        if (Held is { } held && held.Uid == uid)
        {
            EventCenter.Invoke(EventNames.FriendIslandDataBack, held);
            return;
        }

        Clear();
        _requestDataCoroutine = Run(RequestData(uid));
    }

    private void ToSelfIsland(int islandId)
    {
        CoroutineProxy.Start(Global.Camera!.Play(CameraStatus.CheckIsland));
        if (Held is { } held && held.islandId == islandId && held.Uid == Global.userData.uid) return;
        Clear();
        _showCoroutine = Run(Show(GetSelfIslandData(islandId)));
    }

    private void Clear()
    {
        _requestDataCoroutine?.Stop();
        _showCoroutine?.Stop();
        _loading.Alive()?.Hide();
        if (!IsSinking) _hideCoroutine = Run(Hide());
    }

    private IEnumerator RequestData(int uid)
    {
        HTTPOperation request = HTTP.Submit(URLs.GetIsland, new Form { ["puid"] = uid }, processErrorCodeByDefault: true);
        yield return request;
        if (request.GetJsonData() is not { } reply || reply.GetRequestRet() != 0) yield break;

        reply["uid"] = uid;
        var island = new IslandData(reply);
        _showCoroutine = Run(Show(island));
        EventCenter.Invoke(EventNames.FriendIslandDataBack, island);
    }

    private IEnumerator Show(IslandData island)
    {
        while (IsSinking) yield return null;
        yield return Load(island.islandId);
        _loading.Alive()?.Hide();
        _island.Data = island;
        yield return _island.CreatIsland();
        yield return _island.Show(true);
    }

    /// <summary>Takes a reference also to an archive that is loaded already, since its other user may let go of it.</summary>
    private IEnumerator Load(int islandId)
    {
        bool mustUnpack = !IslandLoader.IsIslandLoaded(islandId) && Island.IsNeedDecompress(islandId);
        while (mustUnpack && !IsInView) yield return null;
        while (true)
        {
            AssetBundleOperation load = AssetBundleManager.Load(AssetBundleManager.GetIslandAsset(islandId).IslandAssetBundleName);
            _operation = load;
            while (!load.IsDone)
            {
                _loading?.Show(load.Progress);
                yield return null;
            }

            if (string.IsNullOrEmpty(load.Error)) yield break;
            yield return Wait.Seconds(RetrySeconds);
            Unload();
        }
    }

    private IEnumerator Hide()
    {
        yield return _island.Hide(true);
        _island.Data = null;
        Unload();
    }

    private void Unload()
    {
        if (_operation is not null) AssetBundleManager.Unload(_operation.AssetBundleName);
        _operation = null;
    }
}
