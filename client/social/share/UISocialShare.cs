namespace Tidewarden.Client;

public sealed class SocailShareShowInfo(SceneSubsidyData data, ShareOpenType openType)
{
    public ShareOpenType OpenType => openType;

    public string Type => data.Type;

    public ShareType ShareType => data.GetShareType();

    public RewardDetailData Reward => data.reward.GetRewardByIndex(0);

    public string Title => Language.GetText($"UISocialShare.{Type}.title");

    public string ShareTips => Language.GetText($"UISocialShare.{Type}.share", Reward.minNum);
}

/// <summary>Offers the ways to share. Its close message is the <see cref="ShareParam"/> of the chosen one.</summary>
public sealed class UISocialShare : UIWin<SocailShareShowInfo>
{
    [Bound] private Text _titleText = null!, _shareText = null!, _shareWayText = null!;
    [Bound] private Button _closeButton = null!, _dialogueButton = null!, _shareButton = null!;
    [Bound] private RewardPreviewItem _reward = null!;

    private SocailShareShowInfo _info = null!;

    public override void HandlerForBackButton() => Cancel();

    protected override void OnAwake()
    {
        _closeButton.Clicked += Cancel;
        _dialogueButton.Clicked += () => Share(ShareWay.Dialogue);
        _shareButton.Clicked += () => Share(ShareWay.ShareAll);
    }

    protected override void OnOpen(SocailShareShowInfo info)
    {
        _info = info;
        _titleText.Value = info.Title;
        _shareText.Value = info.ShareTips;
        _reward.SetItem(info.Reward is { PropertyKey: not "" } counted ? counted : null); // some offers, such as another try, have no item to show
        PlatformSocialSwitchConfig switches = PlatformSocialMgr.Instance.GetShareSwitchConfig(info.ShareType);
        _dialogueButton.Node.SetActive(switches.IsShareEnable(ShareWay.Dialogue));
        _shareButton.Node.SetActive(switches.IsShareEnable(ShareWay.ShareAll));
        IEnumerable<string> ways = switches.OpenWays().Select(way => Language.GetText($"Share.ShareWayName.{(int)way}"));
        _shareWayText.Value = Language.GetText("UISocialShare.ShareWayDescription", string.Join(Language.GetText("Share.ShareWayName.And"), ways));
    }

    [WindowSample(WinID.UISocialShare)]
    private static SocailShareShowInfo Sample() =>
        new(new SceneSubsidyData("steal", new RewardData(PropertyNames.Money, 50_000)), ShareOpenType.Initiative);

    private void Share(ShareWay way)
    {
        if (Global.IsGuest) CoroutineProxy.Start(UIGuestAccountBinding.Show());
        Close(Global.IsGuest ? null : new ShareParam(_info.ShareType, _info.OpenType, way, ShareActive.Share, SocialShareMgr.Instance.OnShareResult));
    }

    private void Cancel()
    {
        PlatformSocialMgr.Instance.ReportShareCancelInGame(_info.ShareType, _info.OpenType);
        Close();
    }
}
