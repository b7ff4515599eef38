namespace Tidewarden.Client;

/// <summary>One scene's prize in the chest's window: the first that is stored, or the energy bottle's. A film opens it.</summary>
public sealed class AdvertisingStorageItem : Component
{
    private const string Hides = "Hide", Refreshes = "Refresh", Shine = "saoguang_effect";

    private readonly Listeners _listeners = new();
    private Node _transform = null!;
    private Animator _animator = null!;
    private Skeleton _shineGraphic = null!;
    private RewardPreviewItem _rewardItem = null!;
    private SceneSubsidyData _data = new();
    private bool _isAnimationing;

    public RewardDetailData DisplayRewardData =>
        (_data.Type == SceneSubsidyType.NoEnergy ? _data.reward : _data.GetFirstStorageItem().Reward).GetRewardByIndex(0);

    public void SetItem(SceneSubsidyData data)
    {
        _transform.Name = data.Type;
        _data = data;
        _rewardItem.SetItem(DisplayRewardData);
    }

    protected override void Awake()
    {
        _transform = Node;
        _animator = Node.Require<Animator>();
        _rewardItem = Node.AllBelow<RewardPreviewItem>().First();
        Node.AllBelow<Button>().First().Clicked += OnClick;
        _shineGraphic = Node.Find("Content")!.AllBelow<Skeleton>().First(shine => shine.Node.Name == "Shine");
        _shineGraphic.Node.SetActive(false);
    }

    protected override void OnEnable()
    {
        _isAnimationing = false;
        _listeners.On<string>(EventNames.OnGetSceneSubsidyReward, OnGetReward);
    }

    protected override void OnDisable() => _listeners.Clear();

    protected override void Update()
    {
        if (_data.Type == SceneSubsidyType.NoEnergy) return;
        if (DeveloperKeys.Pressed(Key.A)) GameStateUtils.DisableInputUntil(Run(Refresh()));
        if (DeveloperKeys.Pressed(Key.B)) _animator.SetTrigger(Hides);
    }

    private void OnClick()
    {
        if (_data.IsBindingActivityOnline())
        {
            _data.extraReportParam = _data.GetFirstStorageItem().Param;
            SceneSubsidyMgr.Instance.Show(_data, SceneSubsidyWay.Advertising, isAuto: false, null, isFromStorage: true);
        }
        else
        {
            ActivityCenterMgr.Instance.ShowActFinishTip(_data.BindingctivityId);
        }
    }

    private void OnGetReward(string scene)
    {
        if (scene == "" || scene != _data.Type) return;

        // Run on this component, so that the routine ends with the window, as at midnight, and gives the input back.
        GameStateUtils.DisableInputUntil(Run(_data.HasStorageCount() ? Refresh() : Hide()));
    }

    private IEnumerator Hide()
    {
        _animator.SetTrigger(Hides);
        _isAnimationing = true;
        while (_isAnimationing) yield return null;
    }

    private IEnumerator Refresh()
    {
        _animator.SetTrigger(Refreshes);
        _shineGraphic.Node.SetActive(false);
        yield return Wait.EndOfFrame;
        _shineGraphic.Node.SetActive(true);
        yield return _shineGraphic.Play(Shine);
        _shineGraphic.Node.SetActive(false);
    }

    /// <summary>Called by the clip of the refresh, which turns the next prize up.</summary>
    private void OnAnimatorRefreshDone() => SetItem(_data);

    /// <summary>Called by the clip of the hiding.</summary>
    private void OnAnimatorHideDone()
    {
        Node.SetActive(false);
        _isAnimationing = false;
        if (SceneSubsidyMgr.Instance.GetStorageDataList().Count == 0)
            UIManager.Instance.CloseWin(WinID.UIAdvertisingStorage);
    }
}
