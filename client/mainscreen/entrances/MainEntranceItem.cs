namespace Tidewarden.Client;

/// <summary>The button of one activity on the main screen. A subclass fills in the widgets that it has; the others are skipped.</summary>
public class MainEntranceItem : Component
{
    private const float PopOutSeconds = 0.3f;

    /// <summary>Where other features hang their widgets; the one that faces the middle of the screen is used.</summary>
    [Bound] protected Node? _leftAttachTrans, _rightAttachTrans;
    [Bound] protected Node? _redPointGO, _newFlagGO;
    [Bound] protected Text? _nameText;
    [Bound] protected SkinUI? _skin;

    private Tween? _delayedShow;
    private string _nameKey = "";
    private bool _visible;

    public Rect Trans => Node.Rect!;

    /// <summary>Null until <see cref="SetItem"/>.</summary>
    public ActivityData? Data { get; private set; }

    /// <summary>Empty for an activity without a template of its own.</summary>
    public string AssetRequestPath { get; private set; } = "";

    public ActivityPosition Position { get; private set; }

    /// <summary>Governs the attaching point; the button itself always shows.</summary>
    public bool Visible
    {
        get => _visible && !Global.userData.IsOnNoviceGuide;
        set
        {
            _visible = value;
            RefreshAttachingPointVisible();
            OnVisibaleChange(Visible);
        }
    }

    public Node? AttachPointTrans =>
        Position is ActivityPosition.MainTopRight or ActivityPosition.MainBottomRight ? _leftAttachTrans : _rightAttachTrans;

    /// <summary>What a guide points at.</summary>
    protected virtual Node GuideTarget => Node;

    /// <summary>Emptied when the entrance is switched off: subscribe in <see cref="OnItemEnable"/>.</summary>
    protected Listeners Listeners { get; } = new();

    public void SetItem(ActivityData data, ActivityPosition position, string assetRequestPath)
    {
        Data = data;
        Position = position;
        AssetRequestPath = assetRequestPath;
        _nameKey = "ActivityName." + data.Id;
        ActivityCenterMgr.Instance.RegisterEntrance(data.Id, position, Trans);
        SetNotice();
        SetContent();
        OnCountDown(); // its first tick came before the data, and the next is a second away
        ActivityDataFactory.SetupGuideTarget(data, GuideTarget);
        _leftAttachTrans?.SetActive(false);
        _rightAttachTrans?.SetActive(false);
        SetVisible(true);
    }

    /// <summary>Showing waits until the bar has slid in.</summary>
    public void SetVisible(bool visible)
    {
        _delayedShow?.Stop();
        if (visible) _delayedShow = Tween.After(Config.MainUITweenDuration, () => Visible = true).For(this);
        else Visible = false;
    }

    public void RefreshAttachingPointVisible()
    {
        if (AttachPointTrans is not { } point) return;
        Tween.StopAll(point);
        point.SetActive(Visible);
        if (!Visible) return;
        point.LocalScale = Vector3.UnitY;
        point.ScaleTo(1, PopOutSeconds).OnComplete(() =>
        {
            foreach (MainEntranceHangItemBase widget in point.AllBelow<MainEntranceHangItemBase>())
                widget.OnAttachingPointActive();
        });
    }

    // On the scene's runner: the click may end the activity, and with it this entrance.
    public void OnClick()
    {
        if (Data is not null) CoroutineProxy.Start(Data.OnEntranceClick(Position));
    }

    public void DestroyItem() => Node.Destroy();

    protected virtual void OnItemAwake() { }

    protected virtual void OnItemDestory() { }

    protected virtual void OnItemEnable() { }

    protected virtual void OnItemDisable() { }

    protected virtual void SetContent() { }

    protected virtual void OnVisibaleChange(bool visible) { }

    protected virtual IEnumerator CountDown()
    {
        while (Data is not { IsActive: false })
        {
            if (Data is not null) OnCountDown();
            yield return Ticker.NextSecond;
        }
        Data.RefreshStatus(true);
    }

    protected virtual void OnCountDown()
    {
        if (_nameText is null || Data is null) return;
        if (Data.IsShowLeftSecond)
            _nameText.SetValue(Utils.SecondToHMS(Math.Max(0, Data.LeftSecond), stackalloc char[TimeTexts.LongestHMS]));
        else SetEntranceName();
    }

    /// <param name="args">An activity's id; anything else means all.</param>
    protected virtual void OnActivityNoticeChange(object? args)
    {
        if (Data is null) return;
        if (args is not string id || id == Data.Id || ActivityCenterMgr.Instance.GetEntranceActivityId(id) == Data.Id)
            SetNotice();
    }

    protected virtual void SetNotice()
    {
        bool isNew = _newFlagGO is not null && Data!.IsShowNewFlagOnMainEntrance;
        _newFlagGO?.SetActive(isNew);
        _redPointGO?.SetActive(!isNew && Data!.IsNotice);
    }

    protected void SetEntranceName() => _nameText?.Value = Language.ContainsKey(_nameKey) ? Language.GetText(_nameKey) : "";

    protected sealed override void Awake() => OnItemAwake();

    protected sealed override void OnEnable()
    {
        Listeners.On(EventNames.NewbieGuideFinish, RefreshAttachingPointVisible);
        Listeners.On(EventNames.RefreshActivityNotice, OnActivityNoticeChange);
        Listeners.On<MainEntranceHangItemInfo>(EventNames.AttachMainEntranceHangItem, Attach);
        Listeners.On<string>(EventNames.SkinUIDownloadComplete, OnSkinUIDownloadComplete);
        Run(CountDown());
        OnItemEnable();
    }

    protected sealed override void OnDisable()
    {
        Listeners.Clear();
        OnItemDisable();
    }

    protected sealed override void OnDestroy() => OnItemDestory();

    private void Attach(MainEntranceHangItemInfo info)
    {
        if (AttachPointTrans is not { } point || info.EntranceActivityName != Data?.Id) return;
        info.HangItemGO.SetParent(point);
        info.HangItemGO.Require<MainEntranceHangItemBase>().SetupEntranceItem(this);
    }

    private void OnSkinUIDownloadComplete(string skinKey)
    {
        if (_skin?.skinKey == skinKey) _skin.SetupSkin();
    }
}
