namespace Tidewarden.Client;

/// <summary>Presents a new frame around the player's head, and offers to put it on.</summary>
public sealed class UIGainHeadFrame : UIWin<RewardDetailData>
{
    [Bound] private HeadImage _headImage = null!;
    [Bound] private Image _frameImage = null!;
    [Bound] private Text _nameText = null!;
    [Bound] private Button _useButton = null!, _confirmButton = null!;

    private int _frameId;

    public static IEnumerator Show(RewardDetailData frame, Action<object?>? onClose) =>
        UIManager.Instance.OpenWin(WinID.UIGainHeadFrame, onClose, frame);

    protected override void OnAwake()
    {
        _useButton.Clicked += () => UserCardMgr.Instance.Run(UserCardMgr.Instance.ModifyHeadFrame(_frameId, _ => Close()));
        _confirmButton.Clicked += CloseWithoutParam;
    }

    protected override void OnOpen(RewardDetailData frame)
    {
        _frameId = frame.SubKey;
        UserCardMgr.Instance.OnGainHeadFrame(_frameId);
        _headImage.SetHead(Global.userData.BaseData.HeadUrl);
        _nameText.Value = PropertyUtils.GetPropertyNameText(PropertyNames.HeadFrame, _frameId);
        ShowFrame();
        Listeners.On(EventNames.OnHeadFrameBundleLoaded, ShowFrame);
        AudioPlayer.Play("HeadFrameGain.mp3");
    }

    [WindowSample(WinID.UIGainHeadFrame)]
    private static RewardDetailData Sample() => new RewardData(PropertyNames.HeadFrame, 1, 4).GetRewardByIndex(0)!;

    private void ShowFrame() => UserCardMgr.SetHeadFrameSprite(_frameId, _frameImage);

    private sealed class Display : SpecialRewardDisplay
    {
        public override string Key => PropertyNames.HeadFrame;
        protected override WinID Window => WinID.UIGainHeadFrame;
        protected override bool ReportsDone => true;

        protected override IEnumerator Open(RewardDetailData entry, Action onDone) => UIGainHeadFrame.Show(entry, _ => onDone());
    }
}
