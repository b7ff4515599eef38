namespace Tidewarden.Client;

/// <summary>Frames the finished island, and offers to share it. Its open parameter is the action that lets the voyage begin.</summary>
public sealed class UIFindNewIsland : UIWin
{
    /// <summary>How much of the centre frame the hole takes.</summary>
    private const float HoleShare = 0.85f;

    [Bound] private Text _islandName = null!;
    [Bound] private Node _islandNameObj = null!;
    [Bound] private Text _content = null!;
    [Bound] private ShareToggle _shareToggle = null!;
    [Bound] private RewardPreviewItem _shareReward = null!;
    [Bound] private Node _captureImage = null!;
    [Bound] private HeadImage _headImage = null!;
    [Bound] private Text _myName = null!;
    [Bound] private Node _frameObj = null!;

    /// <summary>Cuts the hole into the background.</summary>
    [Bound] private Mask _hole = null!;
    [Bound] private Rect _ImageBgCenterFrame = null!;
    [Bound] private Button _confirmButton = null!;
    [Bound] private Animator _animator = null!;

    private PlatformSocialSwitchConfig _shareSwitchConfig = null!;
    private Action? _onConfirm;
    private bool _isConfirmed;

    /// <summary>Called by the clip that hides it.</summary>
    public void OnHideComplete() => Close();

    protected override void OnAwake()
    {
        _shareSwitchConfig = PlatformSocialMgr.Instance.GetShareSwitchConfig(ShareType.FindIsland);
        _shareToggle.Init(ShareType.FindIsland);
        _captureImage.SetActive(false);
        _confirmButton.Clicked += OnConfirmBtnClick;
    }

    protected override void OnWinEnable()
    {
        _animator.Enabled = true;
        GameStateUtils.DisableInputUntil(Run(TransCamera()));
        Listeners.On(EventNames.HideNewIslandPanel, PlayHideAni);
    }

    protected override void OnOpen(object? openParams)
    {
        InitUI();
        _onConfirm = openParams as Action;
        _isConfirmed = false;
    }

    private void InitUI()
    {
        _shareToggle.Node.SetActive(false);
        Box frame = _ImageBgCenterFrame.Area, whole = _hole.Rect.Area;
        Vector2 centre = _hole.Node.ToLocal(_ImageBgCenterFrame.Node.ToWorld(frame.Center.WithZ())).XY();
        Vector2 radius = frame.Size / 2 * HoleShare;
        Vector2 low = centre - radius - whole.Min, high = whole.Max - centre - radius;
        _hole.Padding = new Edges(low.X, high.Y, high.X, low.Y);

        _islandName.Value = IslandAsset.GetIslandNameById(Global.islandData.islandId);
        string[] farewells = Language.GetArray("FindNewIsland.content");
        _content.Value = farewells[(Global.islandData.islandId - 1) % farewells.Length];
        _content.Node.SetActive(true);
        _headImage.SetHead(Global.userData.BaseData.HeadUrl);
        _myName.Value = Global.userData.BaseData.Name;
    }

    private IEnumerator TransCamera()
    {
        yield return null;
        yield return Global.Camera?.Play(CameraStatus.FinishIslandShare);
        ShowBtnToggle();
    }

    private void ShowBtnToggle()
    {
        if (Global.IsHideShareEntry) return;
        _shareToggle.Node.SetActive(true);
        RewardData reward = FindNewIslandMgr.Instance.ShareReward;
        reward.ShowForRewardPreviewItem([_shareReward]);
        _shareReward.Node.SetActive(reward.RewardCount > 0 && _shareSwitchConfig.IsRewardEnable);
    }

    private void OnConfirmBtnClick()
    {
        if (_isConfirmed) return;
        _isConfirmed = true;
        _content.Node.SetActive(false);
        if (_shareToggle.IsOn) _shareToggle.Share(ToShareFinishCallBack);
        else Confirm();
    }

    private void ToShareFinishCallBack(PlatformSocialResult result)
    {
        if (IsDestroyed) return;
        ShowShareInfo(false);
        if (result.IsSucc) GameStateUtils.DisableInputUntil(GetShareReward());
        else Confirm();
    }

    private IEnumerator GetShareReward()
    {
        HTTPOperation request = HTTP.Submit(URLs.FindNewIslandShareReward, processErrorCodeByDefault: true);
        yield return request;
        if (request.Data is not { } data) Confirm();
        else RewardMgr.Instance.GetRewardDisplayInfo(data).MultipleWithBox("").SetCompleteCallback(Confirm).Display();
    }

    private void ShowShareInfo(bool isShow)
    {
        _frameObj.SetActive(!isShow);
        _islandNameObj.SetActive(!isShow);
        _captureImage.SetActive(isShow);
        _shareToggle.Node.SetActive(isShow);
    }

    private void Confirm() => _onConfirm?.Invoke();

    private void PlayHideAni() => _animator.SetTrigger("Hide");
}
