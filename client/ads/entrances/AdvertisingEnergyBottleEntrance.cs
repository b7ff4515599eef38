namespace Tidewarden.Client;

/// <summary>The bottle that washes up beside the wheel when the player has run out of energy.</summary>
public sealed class AdvertisingEnergyBottleEntrance : Component
{
    private const string TemplatePath = "Advertising/EnergyBottleEntrance";
    private const string ANI_SHOW = "Show", ANI_CLICK = "Click";

    /// <summary>Set for as long as there is a bottle, or one is on its way.</summary>
    private static GameAssetRequest? s_energyEntranceRequest;
    private static readonly GameTask s_task = new(CreateEntrance, RewardMgr.PushRewardShowPredicate);

    [Bound] private Node _bottleGo = null!;
    [Bound] private Node _idleEffectGO = null!;
    [Bound] private Button3D _button = null!;

    private readonly Listeners _listeners = new();
    private Animator _animator = null!;

    static AdvertisingEnergyBottleEntrance() => LoginEnd.Happened += Forget;

    public static bool IsTriggerAble => SceneSubsidyMgr.Instance.IsTriggerAble(SceneSubsidyType.NoEnergy);

    /// <summary>Brings the bottle once the player is idle at the wheel; only ever one.</summary>
    public static IEnumerator ShowEntrance()
    {
        if (s_energyEntranceRequest is null) s_task.Invoke();
        yield break;
    }

    private static void Forget()
    {
        s_energyEntranceRequest?.Unload();
        s_energyEntranceRequest = null;
    }

    protected override void Awake()
    {
        _animator = _bottleGo.Require<Animator>();
        _button.OnClick += OnEntranceClick;
        _button.Node.Require<RaycastHelper>().OnClick = _button.HandleClick;
        _animator.SetTrigger(ANI_SHOW);
        _listeners.On(EventNames.RefreshSceneSubsidyStatus, RefreshSceneSubsidyStatus);
        _listeners.On(EventNames.OnGetSceneSubsidyReward, RefreshSceneSubsidyStatus);
        _listeners.On<CameraStatus>(EventNames.CameraStatus, OnCamChange);
    }

    protected override void OnDestroy()
    {
        _listeners.Clear();
        s_energyEntranceRequest?.Unload();
        s_energyEntranceRequest = null;
    }

    private static IEnumerator CreateEntrance()
    {
        GameAssetRequest request = GameAssets.LoadAsync<Template>(TemplatePath);
        s_energyEntranceRequest = request;
        bool isMade = false;
        try
        {
            yield return request;
            if (request.As<Template>() is not { } template || !IsTriggerAble) yield break;
            template.Instantiate(Global.MainScene).Position = MainSceneLayout.Home;
            isMade = true;
        }
        finally
        {
            // The request is forgotten, so that a later call can make a bottle.
            if (!isMade)
            {
                request.Unload();
                if (s_energyEntranceRequest == request) s_energyEntranceRequest = null;
            }
        }
    }

    private void RefreshSceneSubsidyStatus()
    {
        if (!IsTriggerAble) Node.Destroy();
    }

    private void OnCamChange(CameraStatus status)
    {
        _bottleGo.SetActive(status != CameraStatus.Seal);
        _idleEffectGO.SetActive(status != CameraStatus.Seal);
    }

    private void OnEntranceClick()
    {
        _animator.SetTrigger(ANI_CLICK);
        if (IsTriggerAble) SceneSubsidyMgr.Instance.Trigger(SceneSubsidyType.NoEnergy, null, isAuto: true, "");
    }
}
