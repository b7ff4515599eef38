namespace Tidewarden.Client;

/// <summary>The plaque below the helm: the points of the level in progress between their icon and the reward. A gain is played on it.</summary>
public sealed class WheelEventBar : Component
{
    private const int MaxFlyIconCount = 8;
    private const float FlyGap = 0.2f, FillSeconds = 0.5f, PopSeconds = 0.2f, PopGap = 0.1f;
    private const float AppearSeconds = 0.81f, HitSeconds = 0.473f, RestSeconds = 0.4f;

    [Bound] private Sprite _defaultScoreIconSprite = null!;
    [Bound] private Template _flyIconItemPrefab = null!;
    [Bound] private Button3D _button = null!;
    [Bound] private RaycastHelper _tap = null!;
    [Bound] private Node _eventIconRootGO = null!;
    [Bound] private UICdnImage _eventIconImage = null!;
    [Bound] private Node _gainNumGO = null!;
    [Bound] private Text _gainNumText = null!;
    [Bound] private RewardPreviewItem _rewardPreviewItem = null!;
    [Bound] private Animator _rewardAnimator = null!;
    [Bound] private UIWheelEventLimitRewrard _limitedReward = null!;
    [Bound] private UIFillSlicedImage _progressImage = null!;
    [Bound] private Text _progressText = null!;

    private ActDataWheelEvent _data = null!;
    private float _currentProgress;

    public bool IsShown => Node.ActiveInTree;

    private static WheelEventMgr Mgr => WheelEventMgr.Instance;

    public void Show()
    {
        if (ActivityCenterMgr.Instance.GetActDataByID(ActivityName.WheelEvent) is not ActDataWheelEvent data) return;
        _data = data;
        Mgr.SetBar(this);
        WheelEventIcon.Show(_eventIconImage, data, _defaultScoreIconSprite);
        SetLevelInfo(data.CurrentLevelProgress, data.CurrentLevelGainedValue);
        ShowLimitedReward();
    }

    /// <summary>Hides the icon and the rewards until the bar has risen.</summary>
    public void HideIcon()
    {
        _rewardPreviewItem.HideItem();
        _eventIconRootGO.SetActive(false);
        _limitedReward.Hide();
    }

    public void ShowIconScale()
    {
        Pop(_eventIconRootGO, 0);
        if (_data.IsCompleteAllLevel) return;
        _rewardPreviewItem.SetItem(_data.CurrentShowReward);
        Pop(_rewardPreviewItem.Node, PopGap);
        ShowLimitedReward();
    }

    /// <summary>Shows the happy hours' extra for the level in progress; hides it when there is none.</summary>
    public void ShowLimitedReward() => _limitedReward.Show(_data.CurrentLevelLimitedReward);

    /// <summary>A routine. It takes off the gain what it has shown; the rest is left if the bar goes meanwhile.</summary>
    public IEnumerator PlayIncreaseProgress(WheelEventGain gain)
    {
        WheelButtonMgr.Instance.SetKeepAutoPlay(keepAuto: true, this);
        try
        {
            bool completesLevel = _data.CurrentLevelGainedValue + gain.Left >= _data.CurrentLevelTargetValue;
            Routine? request = completesLevel ? Mgr.Run(Mgr.RequestLevelReward()) : null;
            yield return GameStateUtils.DisableInputUntil(ShowFlyIcon(gain.Left));
            while (gain.Left > 0 && IsShown && _data is { IsCompleteAllLevel: false, CurrentLevelTargetValue: > 0 })
            {
                int part = Math.Min(gain.Left, _data.CurrentLevelTargetValue - _data.CurrentLevelGainedValue);
                float progress = (float)(_data.CurrentLevelGainedValue + part) / _data.CurrentLevelTargetValue;
                yield return GameStateUtils.DisableInputUntil(TweenProgressBarDisplay(progress));
                bool isLevelUp = progress >= 1;
                if (isLevelUp)
                {
                    if (request is { IsDone: false }) yield return GameStateUtils.ActiveLoadingUntil(request);
                    if (Mgr.TakeReward(_data.CurrentLevel) is { } reward) yield return ShowReward(reward);
                }

                gain.Left -= part;
                _data.IncreaseTotalGainedValue(part);
                SetLevelInfo(_data.CurrentLevelProgress, _data.CurrentLevelGainedValue);
                if (isLevelUp && !_data.IsCompleteAllLevel && IsShown)
                    yield return GameStateUtils.DisableInputUntil(ShowNewReward());
            }

            if (_data.IsCompleteAllLevel)
            {
                gain.Left = 0;
                EventCenter.Invoke(EventNames.RefreshWheelItemShow); // the help sector scores no more
            }
        }
        finally
        {
            WheelButtonMgr.Instance?.SetKeepAutoPlay(keepAuto: false, this);
        }
    }

    protected override void Awake()
    {
        _tap.OnClick = _button.HandleClick;
        _button.OnClick += () => CoroutineProxy.Start(JumpInfoHelper.Jump(JumpType.WheelEventDetails));
    }

    private static void Pop(Node node, float delay)
    {
        node.SetActive(true);
        node.LocalScale = Vector3.Zero;
        node.ScaleTo(1, PopSeconds).Delayed(delay);
    }

    private void SetLevelInfo(float currentProgress, int currentValue)
    {
        bool isComplete = _data.IsCompleteAllLevel;
        _currentProgress = isComplete ? 1 : currentProgress;
        _progressImage.sliceFillAmount = _currentProgress;
        _progressText.Value = isComplete ? Language.GetText("WheelEvent.Tips.CompleteAllLevel") : $"{currentValue}/{_data.CurrentLevelTargetValue}";
        if (isComplete) _rewardPreviewItem.HideItem();
        else _rewardPreviewItem.SetItem(_data.CurrentShowReward);
    }

    private IEnumerator ShowFlyIcon(int increment)
    {
        _gainNumText.Value = $"+{increment}";
        WheelEventFlyAnimation first = MakeFlyIcon();
        for (int i = Math.Min(increment - 1, MaxFlyIconCount); i > 0; i--)
        {
            MakeFlyIcon().PlayFly(_eventIconRootGO);
            first.Node.SiblingIndex = first.Node.Parent!.Children.Count - 1;
            yield return Wait.Seconds(FlyGap);
        }

        yield return first.PlayFly(_eventIconRootGO);
        bool isFinished = false;
        _gainNumGO.Require<AnimEventTransmit>().callBack = () => isFinished = true;
        _gainNumGO.SetActive(true);
        while (!isFinished && _gainNumGO.ActiveInTree) yield return null;
        _gainNumGO.SetActive(false);
    }

    private WheelEventFlyAnimation MakeFlyIcon()
    {
        var icon = _flyIconItemPrefab.Instantiate<WheelEventFlyAnimation>(Global.Canvas!.DynamicContent1.Node);
        icon.SetImage(_eventIconImage.Image?.Sprite ?? _defaultScoreIconSprite);
        return icon;
    }

    private IEnumerator TweenProgressBarDisplay(float targetProgress)
    {
        int target = _data.CurrentLevelTargetValue;
        yield return Tween.To(_currentProgress, targetProgress, FillSeconds, SetProgress).Eased(Ease.Linear).For(this);

        void SetProgress(float progress) => SetLevelInfo(progress, (int)MathF.Round(target * progress));
    }

    private IEnumerator ShowReward(RewardDisplayInfo reward)
    {
        RewardPreviewItem limited = _limitedReward.RewardItem;
        return UIWheelEventRewardPresentation.Show(
            new UIWheelEventRewardPresentation.OpenParam(_data, _rewardPreviewItem, limited, reward, HideRewards));
    }

    private void HideRewards()
    {
        _rewardPreviewItem.HideItem();
        _limitedReward.Hide();
    }

    private IEnumerator ShowNewReward()
    {
        AudioPlayer.Play("Reward_Show.mp3");
        _rewardAnimator.Enabled = true;
        _rewardAnimator.Replay();
        yield return Wait.Seconds(AppearSeconds);
        AudioPlayer.Play("WheelEventNewRewardHit.mp3");
        yield return Wait.Seconds(HitSeconds);
        ShowLimitedReward();
        yield return Wait.Seconds(RestSeconds);
        _rewardAnimator.Enabled = false;
    }
}
