namespace Tidewarden.Client;

/// <summary>The button that leads to the subscription. It hides when the player subscribes.</summary>
public sealed class VipSubscriptionEntrance : Component
{
    [Bound] private Button _button = null!;

    private readonly Listeners _listeners = new();
    private GameAssetRequest? _assetRequest;
    private ReportTernaryModuleID _reportOpenType;
    private Action? _onHideEntrance;

    /// <summary>A routine. All entrances share one load of their template; none is made if that fails.</summary>
    public static IEnumerator CreateInstance(
        Node parent, ReportTernaryModuleID reportOpenType, Action<VipSubscriptionEntrance> onCreate, Action? onHideEntrance)
    {
        GameAssetRequest request = GameAssets.LoadAsync<Template>("VipSubscription/VipSubscriptionEntrance");
        VipSubscriptionEntrance? made = null;
        try
        {
            yield return request;
            if (parent.IsDestroyed) yield break;
            made = request.As<Template>()?.Instantiate<VipSubscriptionEntrance>(parent);
            if (made is null) yield break;
            made._assetRequest = request;
            made._reportOpenType = reportOpenType;
            made._onHideEntrance = onHideEntrance;
            onCreate(made);
        }
        finally
        {
            if (made is null) request.Unload();
        }
    }

    public void Show() => Node.SetActive(true);

    public void Hide()
    {
        Node.SetActive(false);
        _onHideEntrance?.Invoke();
    }

    protected override void Awake() => _button.Clicked += () => UIVipSubscription.Enter(_reportOpenType);

    protected override void OnEnable()
    {
        _listeners.On(EventNames.OnVipSubscriptionStatusChanged, () =>
        {
            if (GameGeneralMiniLogicMgr.Instance.IsInSubscription) Hide();
        });
    }

    protected override void OnDisable() => _listeners.Clear();

    protected override void OnDestroy() => _assetRequest?.Unload();
}
