namespace Tidewarden.Client;

/// <summary>Slides out beside the pass's entrance, counts the medals up to the new level, and slides back.</summary>
public sealed class MainEntrancePassProgress : MainEntranceProgress
{
    private const float OutSeconds = 0.2f, StaySeconds = 0.25f;

    [Bound] private UIFillSlicedImage _progressBar = null!;
    [Bound] private Text _curProgessText = null!;
    [Bound] private Text _totalProgressText = null!;
    [Bound] private Text _lvNumText = null!;

    public void SetProgress(long cur, long total)
    {
        _curProgessText.Value = $"{cur}";
        _totalProgressText.Value = $"/{total}";
    }

    public void ShowProgressAnimat(PassRuntimeData? data)
    {
        data ??= PassMgr.Instance.Data;
        if (!IsRunning || data.NextLevelData is null) return;
        int shownLevel = Math.Min(data.LastLevel, data.CurrentLevel), rise = data.CurrentLevel - shownLevel;
        long first = data.LastExp, last = data.CurrentExp;
        SetProgress(first, NeedOf(shownLevel));
        _lvNumText.Value = $"{shownLevel}";
        _lvNumText.Node.LocalScale = Vector3.One;
        _progressBar.sliceFillAmount = ShareOf(first, shownLevel);

        Sequence motion = SlideOut(OutSeconds);
        for (int i = 0; i <= rise; i++)
        {
            int level = shownLevel + i;
            bool isFull = i < rise;
            long from = i == 0 ? first : 0, to = isFull ? NeedOf(level) : last;
            float fromShare = i == 0 ? ShareOf(first, level) : 0;
            float toShare = isFull ? 1 : ShareOf(last, level);
            motion.Call(() => _totalProgressText.Value = $"/{NeedOf(level)}")
                .Append(Tween.To(fromShare, toShare, StepSeconds, share => _progressBar.sliceFillAmount = share).Eased(Ease.OutSine))
                .Join(Tween.Count(from, to, StepSeconds, number => _curProgessText.Value = $"{number}"));
            if (!isFull) continue;
            motion.Call(() =>
            {
                _lvNumText.Value = $"{level + 1}";
                _lvNumText.Node.PunchScale(new Vector3(1.5f), 0.5f, 1).Eased(Ease.OutSine);
            });
        }

        SlideBack(motion.Call(data.ApplyLevelAndExp).Interval(StaySeconds));

        long NeedOf(int level) => data.LevelData[level].NeedExp;

        float ShareOf(long medals, int level) => NeedOf(level) < 1 ? 0 : (float)medals / NeedOf(level);
    }
}
