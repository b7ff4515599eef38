namespace Tidewarden.Client;

/// <summary>Slides out beside the entrance after a scoring spin, and counts up to the next stage.</summary>
public sealed class MainEntranceIslandChampionProgress : Component
{
    private const float StepSeconds = 0.6f, RestSeconds = 0.25f, BackSeconds = 0.5f;

    [Bound] private Node _maskNode = null!;
    [Bound] private Node _progressAniNode = null!;
    [Bound] private Image _progressBar = null!;
    [Bound] private Text _curProgessText = null!;
    [Bound] private Text _totalProgressText = null!;
    [Bound] private Image _rewardImg = null!;

    /// <summary>The boxes of the three stages.</summary>
    [Bound] private Sprite[] _stageSpriteList = [];

    private readonly Listeners _listeners = new();
    private Vector3 _oriProgressAniNodePos;
    private Tween? _motion;

    protected override void Awake()
    {
        _oriProgressAniNodePos = _progressAniNode.LocalPosition;
        _maskNode.SetActive(false);
    }

    protected override void OnEnable() => _listeners.On(EventNames.IslandChampionStageGainScore, ShowProgressAnimat);

    protected override void OnDisable()
    {
        _listeners.Clear();
        _motion?.Stop();
        _maskNode.SetActive(false);
    }

    private void ShowProgressAnimat()
    {
        IslandChampionshipData data = IslandChampionshipMgr.Instance.Data;
        if (data.GetEntranceProgressStages() is not [var first, ..] targets) return;
        IslandChampionshipStageReward last = targets[^1];
        int shown = data.LastDispayScoreNum, score = data.SelfRankData.actScore;
        float from = first.needScore >= 1 ? shown / (float)first.needScore : 0, to = first.needScore >= 1 ? score / (float)last.needScore : 0;

        _motion?.Stop();
        SetProgress(shown, first.needScore);
        SetBoxSprite(first.index);
        _progressBar.Fill = from;
        _progressAniNode.LocalPosition = Vector3.Zero;
        _maskNode.SetActive(true);
        Sequence sequence = Tween.Sequence();
        foreach (IslandChampionshipStageReward target in targets)
        {
            bool isFirst = target == first, isLast = target == last;
            sequence.Call(() =>
                {
                    _totalProgressText.Value = StringUtils.Format("/{0}", target.needScore);
                    SetBoxSprite(target.index);
                })
                .Append(Tween.To(isFirst ? from : 0, isLast ? to : 1, StepSeconds, fill => _progressBar.Fill = fill).Eased(Ease.OutSine))
                .Join(Tween.To(isFirst ? shown : 0, isLast ? score : target.needScore, StepSeconds,
                    count => _curProgessText.Value = StringUtils.Format("{0}", (int)count)));
        }

        _motion = sequence.Call(() => data.LastDispayScoreNum = score)
            .Interval(RestSeconds)
            .Append(_progressAniNode.MoveLocalXTo(_oriProgressAniNodePos.X, BackSeconds))
            .Call(() => _maskNode.SetActive(false))
            .For(this);
    }

    private void SetProgress(int current, int total) =>
        (_curProgessText.Value, _totalProgressText.Value) = (StringUtils.Format("{0}", current), StringUtils.Format("/{0}", total));

    private void SetBoxSprite(int stage)
    {
        if (_stageSpriteList.ElementAtOrDefault(stage - 1) is not { } box) return;
        _rewardImg.Sprite = box;
        _rewardImg.SetNativeSize();
    }
}
