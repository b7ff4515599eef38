namespace Tidewarden.Client;

/// <summary>Slides out beside the entrance when hammers have landed, and counts them.</summary>
public sealed class MainEntranceSmashEggProgress : MainEntranceProgress
{
    [Bound] private UIFillSlicedImage _progressBar = null!;
    [Bound] private Text _curProgess = null!;
    [Bound] private Text _totalProgress = null!;

    private readonly Listeners _listeners = new();
    private SmashEggsData? _smashEggsData;

    protected override void OnEnable() => _listeners.On(EventNames.GainHammerAnimatFinish, ShowProgress);

    protected override void OnDisable()
    {
        base.OnDisable();
        _listeners.Clear();
    }

    private void ShowProgress()
    {
        SmashEggsData data = _smashEggsData ??= SmashEggsMgr.Instance.GetSmashEggsData();
        int count = data.CurHammerNum;
        int needed = data.PlayActNeedHammerNum;
        float from = needed > 0 ? data.LastDispayHammerNum / (float)needed : 0;
        float to = needed > 0 ? count / (float)needed : 0;
        _curProgess.Value = $"{count}";
        _totalProgress.Value = $"/{needed}";
        _progressBar.sliceFillAmount = from;
        SlideBack(SlideOut(seconds: 0)
            .Append(Tween.To(from, to, StepSeconds, fill => _progressBar.sliceFillAmount = fill).Eased(Ease.OutSine))
            .Call(() => data.LastDispayHammerNum = count));

        Node number = _curProgess.Node;
        Tween.StopAll(number);
        number.LocalScale = new Vector3(0.1f);
        Tween.Sequence()
            .Interval(0.2f)
            .Append(number.ScaleTo(1.2f, 0.09f))
            .Append(number.ScaleTo(0.96f, 0.15f))
            .Append(number.ScaleTo(1, 0.15f))
            .For(number);
    }
}
