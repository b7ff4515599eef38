namespace Tidewarden.Client;

/// <summary>Slides out beside the entrance after a scoring spin, and counts up to the next stage.</summary>
public sealed class MainEntranceIslandChampionProgress : MainEntranceProgress
{
    private const float RestSeconds = 0.25f;

    [Bound] private Image _progressBar = null!;
    [Bound] private Text _curProgessText = null!;
    [Bound] private Text _totalProgressText = null!;
    [Bound] private Image _rewardImg = null!;

    /// <summary>The boxes of the three stages.</summary>
    [Bound] private Sprite[] _stageSpriteList = [];

    private readonly Listeners _listeners = new();

    protected override void OnEnable() => _listeners.On(EventNames.IslandChampionStageGainScore, ShowProgressAnimat);

    protected override void OnDisable()
    {
        base.OnDisable();
        _listeners.Clear();
    }

    private void ShowProgressAnimat()
    {
        IslandChampionshipData data = IslandChampionshipMgr.Instance.Data;
        if (data.GetEntranceProgressStages() is not [var first, ..] targets) return;
        IslandChampionshipStageReward last = targets[^1];
        int shown = data.LastDispayScoreNum, score = data.SelfRankData.actScore;
        float from = first.needScore >= 1 ? shown / (float)first.needScore : 0;
        float to = first.needScore >= 1 ? score / (float)last.needScore : 0;

        SetProgress(shown, first.needScore);
        SetBoxSprite(first.index);
        _progressBar.Fill = from;
        Sequence sequence = SlideOut(seconds: 0);
        foreach (IslandChampionshipStageReward target in targets)
        {
            bool isFirst = target == first, isLast = target == last;
            int firstCount = isFirst ? shown : 0, lastCount = isLast ? score : target.needScore;
            sequence.Call(() => ShowTarget(target))
                .Append(Tween.To(isFirst ? from : 0, isLast ? to : 1, StepSeconds, fill => _progressBar.Fill = fill).Eased(Ease.OutSine))
                .Join(Tween.To(firstCount, lastCount, StepSeconds, count => _curProgessText.Value = $"{(int)count}"));
        }

        SlideBack(sequence.Call(() => data.LastDispayScoreNum = score).Interval(RestSeconds));
    }

    private void SetProgress(int current, int total)
    {
        _curProgessText.Value = $"{current}";
        _totalProgressText.Value = $"/{total}";
    }

    private void ShowTarget(IslandChampionshipStageReward target)
    {
        _totalProgressText.Value = $"/{target.needScore}";
        SetBoxSprite(target.index);
    }

    private void SetBoxSprite(int stage)
    {
        if (_stageSpriteList.ElementAtOrDefault(stage - 1) is not { } box) return;
        _rewardImg.Sprite = box;
        _rewardImg.SetNativeSize();
    }
}
