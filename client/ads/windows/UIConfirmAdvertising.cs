namespace Tidewarden.Client;

/// <summary>Says what a film pays, before it is played.</summary>
public sealed class UIConfirmAdvertising : AdvertisingOfferWin
{
    private const float MaskAlpha = 0.7f;

    private Text _tipsText = null!, _moneyMultipleText = null!;
    private LocalizationSprite _propTitleSprite = null!;
    private Image _propIconImage = null!;
    private Node _propGO = null!, _moneyGO = null!;
    private GameAssetRequest? _propIconAssetRequest;
    private string _propIconName = "";
    private long _rewardNum;

    /// <summary>The back key declines, as the button does.</summary>
    public override void HandlerForBackButton() => OnDecline();

    protected override void OnAwake()
    {
        SetMaskAlpha(MaskAlpha);
        foreach (Node child in Node.Children)
        {
            switch (child.Name)
            {
                case "Role":
                    _propIconImage = child.Find("PropIcon")!.Require<Image>();
                    break;
                case "ForMoney":
                    _moneyGO = child;
                    _moneyMultipleText = child.Find("Num")!.Require<Text>();
                    break;
                case "ForProp":
                    _propGO = child;
                    _propTitleSprite = child.Find("Title")!.Require<LocalizationSprite>();
                    break;
                case "UiContent":
                    _tipsText = child.Find("Tips")!.Require<Text>();
                    child.Find("Watch")!.Require<Button>().Clicked += OnWatch;
                    child.Find("Close")!.Require<Button>().Clicked += OnDecline;
                    break;
            }
        }
    }

    protected override void OnWinEnable() => Listeners.On(EventNames.NewDays, Withdraw);

    protected override void ShowOffer(AdvertisingConfirmParam offer)
    {
        _rewardNum = offer.data.reward.GetRewardByIndex(0).Num;
        ShowScene(offer.data.Type);
    }

    protected override void OnWinDestroy() => _propIconAssetRequest?.Unload();

    [WindowSample(WinID.UIConfirmAdvertising)]
    private static AdvertisingConfirmParam Sample() =>
        new(new SceneSubsidyData(SceneSubsidyType.NoEnergy, new RewardData(PropertyNames.Energy, 6)), null);

    private void ShowScene(string scene)
    {
        _tipsText.Value = Language.GetText("Advertising.ConfirmTips." + scene, _rewardNum);
        bool isMoney = SceneSubsidyMgr.Instance.IsStorageType(scene);
        _moneyGO.SetActive(isMoney);
        _propGO.SetActive(!isMoney);
        if (isMoney)
        {
            _moneyMultipleText.Value = Language.GetText("Advertising.Coins", _rewardNum);
        }
        else
        {
            string title = scene == SceneSubsidyType.SuperGuardCardBox ? SceneSubsidyType.GuardCardNormalBox : scene;
            _propTitleSprite.SetSprite("AdTitle_" + title, setNativeSize: true);
        }

        string icon = isMoney ? "money"
            : scene == SceneSubsidyType.PuzzleExchangeChance ? "pic"
            : scene;
        if (icon != _propIconName) // a reused window may still hold another scene's
        {
            _propIconAssetRequest?.Unload();
            _propIconAssetRequest = null;
            _propIconName = icon;
        }

        string path = $"DynamicIcon/AdvertisingProp/{icon}";
        Run(Utils.SetDynamicSprite(
            _propIconImage, path, _propIconAssetRequest, request => _propIconAssetRequest = request, setNativeSize: true));
    }

    private void OnWatch()
    {
        if (Offer is not { } offer) return;
        Offer = null;
        Watch(offer);
        Close();
    }

    private void OnDecline() => Close();

    /// <summary>The server has offered it for that day only. Nobody has declined it, so it does not count as one of the next day's offers.</summary>
    private void Withdraw()
    {
        AdvertisingConfirmParam? offer = Offer;
        Offer = null;
        Close();
        offer?.Callback(isCancel: false, isSuccess: false);
    }
}
