namespace Tidewarden.Client;

/// <summary>Comes up over the bottom bar while a big reward waits further down the ladder. A tap leads there.</summary>
public sealed class PassBigRewardBanner : Component
{
    private const float HiddenY = 55, ShownY = 169.5f, Seconds = 0.25f, ScrollSeconds = 1;

    [Bound] private PassLadder _ladder = null!;
    [Bound] private PassHeaderPull _pull = null!;
    [Bound] private Button _button = null!;
    [Bound] private Text _text = null!;
    [Bound] private Node _rewards = null!;
    [Bound] private Template _rewardItemPrefab = null!;

    private readonly List<UIPassRewardItem> _items = [];

    /// <summary>The id of the level that is announced; 0 when there is none, -1 until <see cref="Refresh"/> looks for one.</summary>
    private int _announced = -1;

    private static PassRuntimeData Data => PassMgr.Instance.Data;

    public void Hide()
    {
        Tween.StopAll(this);
        _announced = -1;
        Move(HiddenY);
    }

    /// <summary>Looks which big reward comes next from below.</summary>
    public void Refresh()
    {
        PassLevelData? ahead = Data.LevelData.Find(level => level is { IsBigReward: true, GotPassReward: false } && !_ladder.HasShown(level.ID - 1));
        int next = ahead?.ID ?? 0;
        if (next == _announced) return;
        _announced = next;
        Tween.StopAll(this);
        Sequence motion = Tween.Sequence().Append(Tween.To(() => Node.LocalPosition.Y, Move, HiddenY, Seconds));
        if (next > 0)
            motion.Call(() => Fill(Data.LevelData[next - 1])).Append(Tween.To(() => Node.LocalPosition.Y, Move, ShownY, Seconds));
        motion.For(this);
    }

    protected override void Awake()
    {
        _button.Clicked += () =>
        {
            if (_announced <= 0) return;
            _pull.Raise();
            _ladder.ScrollTo(_announced, null, animate: true, ScrollSeconds);
        };
    }

    private void Move(float y) => Node.LocalPosition = Node.LocalPosition with { Y = y };

    private void Fill(PassLevelData level)
    {
        RewardDetailData[] firstTwo = [.. level.PassRewardData.commonRewardData.RewardList.Take(2)];
        UIPassRewardItem.Fill(_items, _rewardItemPrefab, _rewards, firstTwo, canShowDetail: true);
        _text.Value = Language.GetText("UIPass.BigRewardTips", level.ID - 1);
    }
}
