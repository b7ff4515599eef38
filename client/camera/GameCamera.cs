namespace Tidewarden.Client;

/// <summary>The camera rig of the main scene. Views are asked for with <see cref="Play"/>, and come strictly one after the other.</summary>
public sealed class GameCamera : Component
{
    /// <summary>Indexes of the cameras, and of their animators.</summary>
    public const int None = -1, Wheel = 0, Build = 1, Dynamic = 2;

    private const string RestingState = "Home";

    /// <summary>Far longer than the pages take to slide. A jump that has not arrived by then was caught by the player's finger.</summary>
    private const float PageJumpLimit = 3;

    /// <summary>By index; each has its camera on or below its node.</summary>
    [Bound] private Animator[] _anims = [];
    [Bound] private Shaker _shaker = null!;

    private readonly Queue<CamParam> _listStatusCache = [];
    private readonly Dictionary<int, float> _dictField = [];
    private readonly Listeners _listeners = new();
    private Camera[] _cams = [];
    private CameraOffseter?[] _offseter = [];
    private int _shakes;

    public CameraStatus Status { get; internal set; }

    public CloudManage Cloud { get; private set; } = null!;

    /// <summary>Some view that was asked for has yet to be reached.</summary>
    public bool IsPlaying { get; private set; }

    public bool IsShaking => _shakes > 0;

    /// <summary>The view is one of those that the navigation's pages lie over.</summary>
    public bool IsAlmostPlayOrIsland => Status is CameraStatus.Build or CameraStatus.FinishIslandShare or CameraStatus.Wheel;

    public Camera CameraComponent => GetCamera(Status switch
    {
        CameraStatus.Build => Build,
        CameraStatus.Wheel or CameraStatus.Seal or CameraStatus.Skin => Wheel,
        _ => Dynamic,
    });

    public Camera GetCamera(int index) => _cams[index];

    /// <summary>A routine: ends when this view and all others that are waiting have been played. Stopping it does not stop them.</summary>
    /// <param name="obj">For <see cref="CameraStatus.StealTarget"/>, the index of the island.</param>
    /// <param name="callback">Called as soon as this one view has been played.</param>
    public IEnumerator Play(CameraStatus status, object? obj = null, Action? callback = null)
    {
        Note($"try to play {status}");
        CamParam param = CamParamFactory.Create(status, obj);
        param.callback = callback;
        _listStatusCache.Enqueue(param);
        if (!IsPlaying) Run(HandleAnimList());
        while (IsPlaying) yield return null;
    }

    /// <summary>A routine: shakes the camera of the present view.</summary>
    public IEnumerator Shake(float duration)
    {
        _shakes++;
        try
        {
            yield return null;
            _shaker.Shake();
            yield return Wait.Seconds(duration);
        }
        finally
        {
            if (--_shakes == 0) _shaker.Alive()?.Stop();
        }
    }

    /// <summary>Zooms a camera in by a factor, from where it is now.</summary>
    public void SetScale(int index, float fieldRatio, float duration)
    {
        if (fieldRatio <= 0) return;
        _dictField.TryAdd(index, _cams[index].FieldOfView);
        Zoom(_cams[index], _cams[index].FieldOfView / fieldRatio, duration);
    }

    public void ResetScale(int index, float duration)
    {
        if (_dictField.TryGetValue(index, out float fieldOfView)) Zoom(_cams[index], fieldOfView, duration);
    }

    protected override void Awake()
    {
        Global.Camera = this;
        _cams = Array.ConvertAll(_anims, animator => animator.Node.GetBelow<Camera>()!);
        _offseter = Array.ConvertAll(_cams, camera => camera.Node.Get<CameraOffseter>());
        Cloud = Node.Add<CloudManage>();
        _listeners.On<SelectPageChangeParam>(EventNames.OnSelectedPageChange, OnSelectedPageChange);
        Run(Play(CameraStatus.Wheel));
    }

    protected override void OnDestroy() => _listeners.Clear();

    private static void Note(string message) => Debug.LogWithTag("camera", message);

    private static void Zoom(Camera camera, float fieldOfView, float duration)
    {
        Tween.StopAll(camera);
        Tween.To(camera.FieldOfView, fieldOfView, duration, value => camera.FieldOfView = value).For(camera);
    }

    private IEnumerator HandleAnimList()
    {
        IsPlaying = true;
        try
        {
            while (_listStatusCache.TryDequeue(out CamParam? param))
            {
                Note($"play {param.FinalStatus}");

                // A routine of its own: if it throws, those behind it in the queue still get their turn.
                if (param.FinalStatus != Status) yield return Run(PlayAnim(param));
                if (param.callback is { } callback) Log.Guard(callback);
                Note($"finish {param.FinalStatus}");
            }
        }
        finally
        {
            IsPlaying = false;
        }
    }

    private IEnumerator PlayAnim(CamParam param)
    {
        CameraStatus final = param.FinalStatus;
        yield return param.AnimPre.Play(_anims);
        yield return SwitchBehindCurtains(param);

        bool isPage = final is CameraStatus.Wheel or CameraStatus.Build;
        UINavigationPage.ShowNaviationPage(isPage, needAni: final == CameraStatus.Skin);
        NavigationPageIndex page = final == CameraStatus.Build ? NavigationPageIndex.Build : NavigationPageIndex.Wheel;
        if (isPage && IsAlmostPlayOrIsland && NavigationMgr.Instance is { } navigation && navigation.CurrentPageIndex != (int)page)
        {
            navigation.JumpToAssignedPage(page, SelectPageChangeSceneType.NavigaionTab);
            for (float waited = 0; Status != final && waited < PageJumpLimit; waited += Time.Delta) yield return null;
            yield break;
        }

        yield return param.AnimAfter.Play(_anims);
        SetStatus(final);
    }

    private IEnumerator SwitchBehindCurtains(CamParam param)
    {
        if (param.PlayLeaf)
        {
            Note($"play {param.FinalStatus} show leaf");
            yield return Cloud.Show(CloudManage.leaf);
        }

        if (param.PlayCloud)
        {
            Note($"play {param.FinalStatus} show cloud");
            yield return Cloud.Show(CloudManage.cloud);
        }

        ChangeCamAvailable(param.AnimAfter.HandleIndex);
        if (!param.PlayLeaf && !param.PlayCloud) yield break;
        Note($"play {param.FinalStatus} hide leaf or cloud");
        Cloud.Hide();
    }

    private void ChangeCamAvailable(int index)
    {
        for (int i = 0; i < _cams.Length; i++)
        {
            if (_offseter[i] is not { } ofPage) _cams[i].Enabled = i == index;
            else if (index is Wheel or Build) ofPage.ForceRefresh();
            else ofPage.Rest();
        }
    }

    private void OnSelectedPageChange(SelectPageChangeParam change)
    {
        if (!IsAlmostPlayOrIsland) return;
        if (change.SelectedPage == (int)NavigationPageIndex.Wheel) SetStatus(CameraStatus.Wheel);
        else if (change.SelectedPage == (int)NavigationPageIndex.Build) SetStatus(CameraStatus.Build);
    }

    private void SetStatus(CameraStatus status)
    {
        if (status == Status) return;
        Status = status;

        // The other page is only a swipe away, and its camera may still be where an earlier view left it.
        if (status == CameraStatus.Wheel) SendHome(Build, "toIsland");
        else if (status == CameraStatus.Build) SendHome(Wheel, "toWheel");
        EventCenter.Invoke(EventNames.CameraStatus, status);
    }

    private void SendHome(int index, string trigger)
    {
        if (_anims.ElementAtOrDefault(index) is { State: not RestingState } animator) animator.SetTrigger(trigger);
    }
}
