namespace Tidewarden.Client;

/// <summary>A box that a video opens, or the time until it may be opened again.</summary>
public sealed class UIShopItemADBox : UIShopItemBase
{
    [Bound] private Text _nameText = null!;
    [Bound] private Text _priceText = null!;
    [Bound] private Skeleton _boxAnim = null!;
    [Bound] private Animator? _animator;
    [Bound] private Node _adIcon = null!;
    [Bound] private Button _infoButton = null!;
    [Bound] private Image _adBack = null!;
    [Bound] private List<Sprite> _adBackList = [];

    private ADBoxConfig? _config;
    private long _shownSeconds;
    private bool _canWatchVideo;

    public override void PlayDropAnim() => _animator?.SetTrigger("show");

    /// <summary>Called by the clip in which the box drops.</summary>
    public void PlayDropAudio() => AudioPlayer.Play("ShopADBoxDrop.mp3");

    protected override void OnItemAwake()
    {
        Listeners.On(EventNames.OnADBoxFreshed, FreshContent);
        _infoButton.Clicked += () => UIManager.Open(WinID.UIShopADBox, _config);
    }

    protected override void SetBg()
    {
        _config = SceneSubsidyMgr.Instance.ADCFGDict.GetValueOrDefault(Item.pid) ?? _config;
        int look = Item.pid == ADBoxConfig.FirstBox ? 0 : 1;
        if (_bgTypeList.Count > 1 && _adBackList.Count > 1)
        {
            _bgImg.Sprite = _bgTypeList[look];
            _adBack.Sprite = _adBackList[look];
        }

        RandomSetIdelAnim(look == 1);
    }

    protected override void SetReward() => UIShopADBox.Dress(_boxAnim, Item.pid);

    protected override void SetNum() => _nameText.Value = UIShopADBox.TitleOf(Item.pid);

    protected override void SetPrice()
    {
        if (_config is null) return;
        _shownSeconds = Math.Max(0, _config.RemainWaitTime);
        _canWatchVideo = _shownSeconds == 0;
        _shopBtn.Interactable = _canWatchVideo;
        _adIcon.SetActive(!_canWatchVideo);
        _priceText.Value = _canWatchVideo ? Language.GetText("UIShop.ADBoxUI.Claim") : Utils.SecondToHMS((int)_shownSeconds);
    }

    protected override void OnShopBtnClicked()
    {
        if (_canWatchVideo) SceneSubsidyMgr.Instance.Trigger(Item.pid, null, isAuto: false, "");
    }

    protected override void Update()
    {
        if (_config is not null && !_canWatchVideo && UIShop.IsCurrentPage && _config.RemainWaitTime != _shownSeconds)
            SetPrice();
    }
}
