namespace Tidewarden.Client;

/// <summary>What the level in progress brings on top during the happy hours, and how long they last.</summary>
public sealed class UIWheelEventLimitRewrard : Component
{
    private const float ScaleDuration = 0.3f, HideDuration = 0.6f;

    [Bound] private Text _countdownText = null!;

    [Bound] public RewardPreviewItem RewardItem = null!;

    private readonly Listeners _listeners = new();
    private bool _isHiding;

    /// <summary>Null hides it.</summary>
    public void Show(RewardDetailData? reward)
    {
        if (reward is null || reward.PropertyKey == "")
        {
            Hide();
            return;
        }

        if (!Node.Active) Node.LocalScale = Vector3.Zero;
        Node.SetActive(true);
        _isHiding = false;
        RewardItem.SetItem(reward);
        Scale(isShown: true, ScaleDuration);
    }

    public void Hide()
    {
        if (!Node.Active || _isHiding) return;
        _isHiding = true;
        Scale(isShown: false, HideDuration).OnComplete(() => Node.SetActive(false));
    }

    protected override void OnEnable()
    {
        Run(CountDown());
        _listeners.On<CameraStatus>(EventNames.CameraStatus, status =>
        {
            if (!_isHiding) Scale(isShown: status == CameraStatus.Wheel, ScaleDuration);
        });
    }

    protected override void OnDisable()
    {
        _listeners.Clear();
        _isHiding = false;
    }

    private Tween Scale(bool isShown, float seconds)
    {
        Tween.StopAll(Node);
        return Node.ScaleTo(isShown ? 1 : 0, seconds).Eased(isShown ? Ease.OutBack : Ease.InBack);
    }

    private IEnumerator CountDown()
    {
        yield return Ticker.Show(_countdownText, TimeLeft);
        Hide();
    }

    private static string? TimeLeft()
    {
        ActivityData happyHours = ActivityCenterMgr.Instance.GetActDataByID(ActivityName.WheelLimitedTime);
        return happyHours.IsActive ? Utils.SecondToHMS(happyHours.LeftSecond) : null;
    }
}
