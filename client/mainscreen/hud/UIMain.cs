namespace Tidewarden.Client;

/// <summary>The top bar of the main screen: stars, coins, diamonds, shields and the menu, on two panels that slide out sideways.</summary>
public sealed class UIMain : Component
{
    private const float HiddenMargin = 15, BuyAreaSeconds = 0.15f;

    private static UIMain? s_uiMain;

    [Bound] private Canvas _canvas = null!;
    [Bound] private Rect _left = null!;
    [Bound] private Rect _right = null!;
    [Bound] private UIMainShields _shields = null!;
    [Bound] private UIResourceBar moneyDisplay = null!;
    [Bound] private UIResourceBar starsDisplay = null!;

    /// <summary>The plus signs on the counters.</summary>
    [Bound] private Node[] _buyAreas = [];
    [Bound] private Button _moneyButton = null!;
    [Bound] private Button _diamondButton = null!;
    [Bound] private Button _starButton = null!;
    [Bound] private Button _menuButton = null!;
    [Bound] private Node _menuNotice = null!;

    /// <summary>Lies on the coin icon, above all windows.</summary>
    [Bound] private Node _coinFly = null!;
    [Bound] private Template _coinFlyPrefab = null!;

    private readonly Listeners _listeners = new();
    private Vector2 _rightShowPosition, _rightHidePosition, _leftShowPosition, _leftHidePosition;
    private StateReferenceCounter _comingIn = null!;
    private bool _buyActive = true;

    [OnLogin(LoginStep.UIMain)]
    public static void Initialize()
    {
        if (s_uiMain.Alive() is not null) return;
        Node hud = Global.Assets.uiMainPrefab!.Instantiate(Global.Canvas!.Content.Node);
        hud.Name = "UI_Main";
        hud.SetAsFirstSibling();
        s_uiMain = hud.Require<UIMain>();
    }

    public void SetCanvasLayer(int sortingOrder)
    {
        _canvas.OwnOrder = true;
        _canvas.Order = sortingOrder;
    }

    public void RefreshData()
    {
        RefreshProperty();
        RefreshShield();
    }

    public void RefreshProperty()
    {
        moneyDisplay.ResetData();
        starsDisplay.ResetData();
    }

    public void RefreshShield() => _shields.Refresh();

    public void UIMainToggle(bool active)
    {
        if (active)
        {
            _left.Node.SetActive(true);
            _right.Node.SetActive(true);
            _right.Node.LocalEuler = Vector3.Zero;
            foreach (Node area in _buyAreas)
            {
                Tween.StopAll(area);
                area.SetActive(_buyActive);
                area.LocalScale = new Vector3(_buyActive ? 1 : 0);
            }
        }

        Slide(_right, active ? _rightShowPosition : _rightHidePosition, active);
        Slide(_left, active ? _leftShowPosition : _leftHidePosition, active);
    }

    public void SetBuyActive(bool active)
    {
        _buyActive = active && !Global.userData.IsOnNoviceGuide;
        if (!GameStateMgr.Instance.UIMainVisible) return;
        foreach (Node area in _buyAreas)
        {
            Tween.StopAll(area);
            area.SetActive(true);
            area.ScaleTo(_buyActive ? 1 : 0, BuyAreaSeconds).OnComplete(() => area.SetActive(_buyActive));
        }
    }

    protected override void Awake()
    {
        SetCanvasLayer(20);
        RewardCollectEffect.RegisterTarget(PropertyNames.Money, _moneyButton.Node.Find("Icon")!);
        RewardCollectEffect.RegisterTarget(PropertyNames.Diamond, _diamondButton.Node.Find("Icon")!);
        _rightShowPosition = _right.AnchoredPosition;
        _leftShowPosition = _left.AnchoredPosition;
        _rightHidePosition = _rightShowPosition with { X = _right.Width + HiddenMargin };
        _leftHidePosition = _leftShowPosition with { X = -HiddenMargin - _left.Width };

        OnClick(_moneyButton, () => ShopMgr.Instance.JumpToShop(ShopGroupType.Money));
        OnClick(_diamondButton, () => ShopMgr.Instance.JumpToShop(ShopGroupType.Diamond));
        OnClick(_starButton, ShowAssistant);
        OnClick(_menuButton, () => UIManager.Open(WinID.UIMenu));
        GuideMgr.Instance.SetTarget(GuideTargetID.UIMainCoinArea, _moneyButton.Node, GuideTargetType.UI);
        GuideMgr.Instance.SetTarget(GuideTargetID.Money, _moneyButton.Node, GuideTargetType.UI);
    }

    protected override void Start()
    {
        // Not before: the counters below have to note on waking where they will stand.
        _left.AnchoredPosition = _leftHidePosition;
        _right.AnchoredPosition = _rightHidePosition;

        _comingIn = new StateReferenceCounter(GameStateMgr.Instance.ContentEnabled, GameStateChannel.TopBar);
        _listeners.On(EventNames.GameUpdated, RefreshData);
        _listeners.On(EventNames.GameStart, RefreshData);
        _listeners.On(EventNames.RefreshUIMain, RefreshData);
        _listeners.On<Rect>(EventNames.MapGoldClaim, slider => Run(MapGoldClaim(slider)));
        _listeners.On<bool>(EventNames.UIMainBuyActive, SetBuyActive);
        _listeners.On<bool>(EventNames.UpdateMenuNotice, _menuNotice.SetActive);
        _listeners.On(GameStateMgr.Instance.UIMainVisible, UIMainToggle);
    }

    protected override void OnDestroy() => _listeners.Clear();

    // A page that changed under a spin would take the camera away from its result.
    private static void OnClick(Button button, Action action)
    {
        button.Clicked += () =>
        {
            if (WheelButtonMgr.Instance.IsCanResponseClickSignal()) action();
        };
    }

    private static void ShowAssistant()
    {
        if (!Global.userData.IsOnNoviceGuide) UIManager.Open(WinID.UIAssistant, UIAssistant.Scene.Star);
    }

    private void Slide(Rect panel, Vector2 to, bool active)
    {
        Tween.StopAll(panel.Node);
        Tween slide = panel.SlideTo(to, Config.MainUITweenDuration).OnComplete(() => panel.Node.SetActive(active));
        if (active)
        {
            panel.ComeTo(to, slide);
            _comingIn.Take().Until(slide); // whoever has closed a window is on the way to the next thing
        }
        else
        {
            GameStateUtils.DisableContentUntil(slide);
        }
    }

    private IEnumerator MapGoldClaim(Rect slider)
    {
        yield return null;
        while (SavingPotMgr.Instance.isUIOnClaim && slider.Node.Alive() is { } source)
        {
            Node coin = _coinFlyPrefab.Instantiate(_coinFly);
            coin.Position = _coinFly.ScreenToWorld(source.ScreenPosition);
            coin.MoveLocalTo(Vector3.Zero, 1).Eased(Ease.Linear).OnComplete(() =>
            {
                Global.userData.Money.ResumeValueOnShow();
                AudioPlayer.Play("MapGoldCollect.mp3");
                coin.Destroy();
            });
            yield return Wait.Seconds(0.1f);
        }
        Global.userData.Money.ResumeValueOnShow();
    }
}
