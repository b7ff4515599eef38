namespace Tidewarden.Client;

/// <summary>One entry of a reward in a panel, a list or a tip: its icon and amount. The icon of a lucky box tells its contents at a tap.</summary>
public class RewardPreviewItem : Component
{
    private static readonly Dictionary<string, float> DefaultScales = new()
    {
        [PropertyNames.Piece] = 0.7f,
        [PropertyNames.WheelSkin] = 0.8f,
        [PropertyNames.HeadFrame] = 1.5f,
        [PropertyNames.RazurGoods] = 0.78f,
    };

    private static readonly Dictionary<string, string> AnimatedIcons = new()
    {
        [PropertyNames.Diamond] = "Common_Reward/Spine_DiamondIcon/spine_shopIcon_diamod_SkeletonData",
        [PropertyNames.Energy] = "Common_Reward/Spine_EnergyIcon/spine_shopIcon_energy_SkeletonData",
        [PropertyNames.Money] = "Common_Reward/Spine_MoneyIcon/spine_shopIcon_money_SkeletonData",
    };

    [Bound] protected Image? _iconImage;
    [Bound] protected Text? _numText;
    [Bound] protected string _numFormat = "{0}";

    /// <summary>Icons are 128 points wide at a scale of 1.</summary>
    [Bound] protected float _normalScale = 1;
    [Bound] private List<SpecialSpriteInfo> _specialSpriteList = [];
    [Bound] private List<SpecialScaleInfo> _specialScaleList = [];
    [Bound] private Skeleton? _spine;

    /// <summary>The card behind the icon, in the colour of its property; null where entries have no cards.</summary>
    [Bound] private RewardCardBack? _back = null;

    private readonly Listeners _listeners = new();
    private Routine? _iconLoaderCo, _tipLoader;
    private GameAssetRequest? _spineAssetRequest;
    private RewardPreviewDetailTips? _rewardDetailTips;
    private bool _isSetUp;

    public RewardDetailData? Data { get; private set; }

    /// <summary>Null hides the item.</summary>
    public virtual void SetItem(RewardDetailData? reward)
    {
        if (reward is null)
        {
            HideItem();
            return;
        }

        SetUp();
        Node.SetActive(true);

        // Written anew each time: an entry may have grown in place, and coins are shortened where other amounts are not.
        PropertyUtils.SetRewardNumText(_numText, reward, _numFormat);
        _back?.Show(reward, alwaysNamed: true);
        if (!reward.IsSameRewardType(Data) || reward.SpecialImg != Data?.SpecialImg) SetIcon(reward);
        Data = reward;
    }

    public void HideItem() => Node.Alive()?.SetActive(false);

    public void SetTextScale(float scale) => _numText?.Node.LocalScale = new Vector3(scale);

    public void StopIconLoaderCo() => _iconLoaderCo?.Stop();

    protected override void Awake() => SetUp();

    protected override void OnDestroy()
    {
        StopIconLoaderCo();
        _tipLoader?.Stop();
        _spineAssetRequest?.Unload();
        _rewardDetailTips.Alive()?.Node.Destroy();
        _listeners.Clear();
    }

    private void SetUp()
    {
        if (_isSetUp) return;
        _isSetUp = true;
        Node.Get<Button3D>()?.OnClick += () => OnClickButton(on3DScene: true);
        _listeners.On<PropertyItem>(EventNames.OnPropIconBundleLoaded, loaded =>
        {
            if (!Node.IsDestroyed && Data?.propertyItem == loaded) SetIcon(Data);
        });
    }

    private void SetIcon(RewardDetailData reward)
    {
        StopIconLoaderCo();
        _spine?.Enabled = false;
        _iconImage?.Enabled = false;
        Node.Get<PointerBox>()?.Enabled = reward.PropertyKey == PropertyNames.LuckyBox;
        bool animated = AnimatedIcons.TryGetValue(reward.PropertyKey, out string? skeleton) && reward.SpecialImg != "";
        _iconLoaderCo = CoroutineProxy.Start(animated ? ShowAnimation(reward, skeleton!) : ShowPicture(reward));
    }

    private IEnumerator ShowPicture(RewardDetailData reward)
    {
        Image image = _iconImage ??= MakeIcon<Image>("IconImage");
        image.Enabled = true;
        image.Node.SetActive(true);
        image.Node.LocalScale = ScaleOf(reward.PropertyKey);
        image.CatchesPointer = reward.PropertyKey == PropertyNames.LuckyBox;
        if (image.CatchesPointer && Node.Get<Button3D>() is null) ListenTo(image.Node);

        if (_specialSpriteList.Find(special => special.propertyName == reward.PropertyKey) is { } own)
        {
            image.Sprite = own.sprite;
            image.SetNativeSize();
            yield break;
        }
        yield return PropertyUtils.SetRewardIcon(image, reward);
    }

    private IEnumerator ShowAnimation(RewardDetailData reward, string skeleton)
    {
        _iconImage?.Node.LocalScale = Vector3.One;
        Skeleton spine = _spine ??= MakeIcon<Skeleton>("IconSpine");
        spine.Node.LocalScale = ScaleOf(reward.PropertyKey);
        spine.Enabled = false;
        _spineAssetRequest?.Unload();
        yield return _spineAssetRequest = GameAssets.LoadAsync<SkeletonData>(skeleton);
        if (spine.Node.IsDestroyed) yield break;

        spine.Data = null; // all pictures of a property share one skeleton, which would go on with the old one
        spine.Animation = "";
        spine.Data = _spineAssetRequest.As<SkeletonData>();
        if (spine.Has(reward.SpecialImg))
        {
            spine.Animation = reward.SpecialImg;
            spine.Loop = true;
            spine.Enabled = true;
        }
        else yield return ShowPicture(reward);
    }

    private T MakeIcon<T>(string name) where T : Component, new()
    {
        var node = new Node(name, Node) { SiblingIndex = 0 };
        node.EnsureRect();
        return node.Add<T>();
    }

    private Vector3 ScaleOf(string key) =>
        new(_specialScaleList.Find(special => special.propertyName == key)?.scale ?? DefaultScales.GetValueOrDefault(key, 1) * _normalScale);

    private void ListenTo(Node icon)
    {
        Button button = icon.Get<Button>() ?? icon.Add<Button>(made => made.Transition = Transition.None);
        button.Clicked -= OnClickIcon;
        button.Clicked += OnClickIcon;
    }

    private void OnClickIcon() => OnClickButton(on3DScene: false);

    private void OnClickButton(bool on3DScene)
    {
        if (Data?.PropertyKey != PropertyNames.LuckyBox || _iconImage is null) return;
        if (SimpleActivityMgr.Instance?.GetLuckyBoxConfig(Data.SubKey) is not { } box) return;

        var param = new RewardPreviewDetailTips.ShowParam(_iconImage.Node, Data, box.Reward, box.SpecialReward, box.SpecialRewardTips, on3DScene);
        if (_rewardDetailTips.Alive() is { } tip) tip.Show(param);
        else if (_tipLoader is not { IsDone: false })
        {
            _tipLoader = CoroutineProxy.Start(RewardPreviewDetailTips.Create(made =>
            {
                _rewardDetailTips = made;
                made.Show(param);
            }));
        }
    }

    public sealed class SpecialSpriteInfo
    {
        [Bound] public string propertyName = "";
        [Bound] public Sprite sprite = null!;
    }

    public sealed class SpecialScaleInfo
    {
        [Bound] public string propertyName = "";
        [Bound] public float scale = 1;
    }
}
