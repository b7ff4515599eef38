namespace Tidewarden.Client;

/// <summary>Slides out beside the entrance when hammers have landed, and counts them.</summary>
public sealed class MainEntranceSmashEggProgress : Component
{
    private const float FillSeconds = 0.6f, BackSeconds = 0.5f;

    [Bound] private Node _maskNode = null!;
    [Bound] private Node _progressAniNode = null!;
    [Bound] private UIFillSlicedImage _progressBar = null!;
    [Bound] private Text _curProgess = null!;
    [Bound] private Text _totalProgress = null!;

    private readonly Listeners _listeners = new();
    private SmashEggsData? _smashEggsData;
    private Vector3 _oriProgressAniNodePos;
    private Tween? _motion;

    protected override void Awake()
    {
        _oriProgressAniNodePos = _progressAniNode.LocalPosition;
        _maskNode.SetActive(false);
    }

    protected override void OnEnable() => _listeners.On(EventNames.GainHammerAnimatFinish, ShowProgress);

    protected override void OnDisable()
    {
        _listeners.Clear();
        _motion?.Stop();
        _progressAniNode.LocalPosition = _oriProgressAniNodePos;
        _maskNode.SetActive(false);
    }

    private void ShowProgress()
    {
        SmashEggsData data = _smashEggsData ??= SmashEggsMgr.Instance.GetSmashEggsData();
        (int count, int needed) = (data.CurHammerNum, data.PlayActNeedHammerNum);
        float from = needed > 0 ? data.LastDispayHammerNum / (float)needed : 0, to = needed > 0 ? count / (float)needed : 0;
        (_curProgess.Value, _totalProgress.Value) = ($"{count}", $"/{needed}");

        _motion?.Stop();
        _progressBar.sliceFillAmount = from;
        _progressAniNode.LocalPosition = Vector3.Zero;
        _maskNode.SetActive(true);
        _motion = Tween.Sequence()
            .Append(Tween.To(from, to, FillSeconds, fill => _progressBar.sliceFillAmount = fill).Eased(Ease.OutSine))
            .Call(() => data.LastDispayHammerNum = count)
            .Append(_progressAniNode.MoveLocalXTo(_oriProgressAniNodePos.X, BackSeconds))
            .Call(() => _maskNode.SetActive(false)).For(this);

        Node number = _curProgess.Node;
        Tween.StopAll(number);
        number.LocalScale = new Vector3(0.1f);
        Tween.Sequence().Interval(0.2f).Append(number.ScaleTo(1.2f, 0.09f)).Append(number.ScaleTo(0.96f, 0.15f)).Append(number.ScaleTo(1, 0.15f)).For(number);
    }
}
