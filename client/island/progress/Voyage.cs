namespace Tidewarden.Client;

/// <summary>One flight with the gulls, through the clouds to the next island, and what has to be loaded for it.</summary>
/// <param name="host">The gulls are kept below it.</param>
internal sealed class Voyage(Node host)
{
    private readonly List<Routine> _loadResourceRoutineList = [];
    private readonly List<GameAssetRequest> _assetRequestList = [];
    private readonly int _finishedId = Global.islandData.islandId;
    private UIMapAerialViewNew? _aerialMapView;
    private Animator? _seagullAnimator, _skyCloudAnimator, _cloudOpenAnimator;
    private float _islandLoaderProgress;

    public void PreLoadResource()
    {
        _loadResourceRoutineList.Add(CoroutineProxy.Start(LoadIslandResource()));
        _loadResourceRoutineList.Add(CoroutineProxy.Start(LoadAerialMapResource()));
        _loadResourceRoutineList.Add(CoroutineProxy.Start(LoadCutscenesAsset()));
    }

    public IEnumerator WaitForResource()
    {
        Note("Begin WaitForResource");
        if (_islandLoaderProgress < 1)
        {
            yield return UIManager.Instance.OpenWin(WinID.UINewIslandProgress, null, _islandLoaderProgress);
            var window = UIManager.Instance.GetWinInstance<UIFindNewIslandProgress>(WinID.UINewIslandProgress);
            while (!_loadResourceRoutineList[0].IsDone)
            {
                window.Alive()?.SetProgress(_islandLoaderProgress);
                yield return null;
            }

            UIManager.Instance.CloseWin(WinID.UINewIslandProgress);
        }

        foreach (Routine load in _loadResourceRoutineList) yield return load;
        Note("End WaitForResource");
    }

    public IEnumerator PlayPassIsland(JsonNode? json)
    {
        yield return RiseIntoClouds();
        yield return ExchangeIsland(json);
        yield return Descend();
        BuildMgr.Instance.HandleUIBuildVisibility(visible: true, animate: true);
        OwnIsland.Unload(_finishedId);
        Note("End PlayPassIsland");
    }

    public void ReleaseResource()
    {
        _loadResourceRoutineList.ForEach(static load => load.Stop());
        foreach (Animator? actor in (Animator?[])[_seagullAnimator, _skyCloudAnimator, _cloudOpenAnimator])
            actor.Alive()?.Node.Destroy();
        _aerialMapView.Alive()?.Node.Destroy();
        _assetRequestList.ForEach(static request => request.Unload());
        _assetRequestList.Clear();
    }

    private static void Note(string message) => FindNewIslandMgr.Note(message);

    private IEnumerator LoadIslandResource()
    {
        Note("Begin LoadIslandResource");

        // The progress is 1 only when the archives can be used, which is some frames after their last byte. A download that fails begins
        // anew, but the bar stands until that has caught up.
        yield return OwnIsland.Load(Math.Min(_finishedId + 1, Global.userData.maxIslandId),
            share => _islandLoaderProgress = Math.Max(_islandLoaderProgress, Math.Min(share, 0.99f)));
        _islandLoaderProgress = 1;
        Note("End LoadIslandResource");
    }

    private IEnumerator LoadAerialMapResource()
    {
        Note("Begin LoadAerialMapResource");
        yield return UIMapAerialViewNew.Show(null, playingFindNewIslandAnimation: true, map => _aerialMapView = map);
        Note("End LoadAerialMapResource");
    }

    private IEnumerator LoadCutscenesAsset()
    {
        Note("Begin LoadCutscenesAsset");
        yield return LoadActor("NewIsland/Seagull", host, actor => _seagullAnimator = actor);
        _seagullAnimator?.Node.Position = MainSceneLayout.Home;
        yield return LoadActor("Cloud/SkyCloud", null, actor => _skyCloudAnimator = actor);
        yield return LoadActor("Cloud/CloudOpen", null, actor => _cloudOpenAnimator = actor);
        Note("End LoadCutscenesAsset");
    }

    private IEnumerator LoadActor(string path, Node? parent, Action<Animator?> keep)
    {
        yield return null;
        GameAssetRequest request = GameAssets.LoadAsync<Template>(path);
        _assetRequestList.Add(request);
        yield return request;
        keep(request.As<Template>()?.Instantiate(parent, active: false).Require<Animator>());
    }

    private IEnumerator RiseIntoClouds()
    {
        Note("Begin PlayPassIsland 0");
        _seagullAnimator?.Node.SetActive(true);
        _seagullAnimator?.SetTrigger("ToSky");
        _skyCloudAnimator?.Node.SetActive(true);
        _skyCloudAnimator?.SetBool("Active", true);
        AudioPlayer.Play("NewIslandSky.mp3");
        yield return Global.Camera!.Play(CameraStatus.FindNewIsland);

        Note("Begin PlayPassIsland 1");
        Routine? mapShow = _aerialMapView is { } map ? CoroutineProxy.Start(map.ShowOnPlayFindNewIsland()) : null;
        yield return Wait.Seconds(0.25f);

        _seagullAnimator?.Node.SetActive(false);
        _skyCloudAnimator?.SetBool("Active", false);
        _cloudOpenAnimator?.Node.SetActive(true);
        yield return Wait.Seconds(0.5f);

        _skyCloudAnimator?.Node.SetActive(false);
        yield return mapShow;
    }

    private static IEnumerator ExchangeIsland(JsonNode? json)
    {
        bool isSkyShowing = false;
        Routine goingBack = CoroutineProxy.Start(UIMapAerialViewNew.GoBackAndDestroy(() => isSkyShowing = true));
        Note("Begin PlayPassIsland 2");
        yield return Global.selfIsland!.Hide(false);
        while (!isSkyShowing && !goingBack.IsDone) yield return null;

        Global.userData.ParseFromNewIsland(json);
        Global.wheelData.ReadEnergyRule();
        Global.userData.Energy.ResumeValueOnShow();
        yield return Global.selfIsland.CreatIsland();
        EventCenter.Invoke(EventNames.NewIsland);
        yield return Wait.Seconds(0.2f);
    }

    private IEnumerator Descend()
    {
        // If no sea chart was shown in between, the clouds are still parting.
        while (_cloudOpenAnimator is { IsRunning: true, NormalizedTime: < 1 }) yield return null;
        _cloudOpenAnimator?.Node.SetActive(false);
        _seagullAnimator?.Node.SetActive(true);
        _seagullAnimator?.SetTrigger("ToIsland");
        yield return Wait.Seconds(0.2f);

        CoroutineProxy.Start(Global.Camera!.Play(CameraStatus.Build));
        yield return Global.selfIsland!.Show(true);
    }
}
