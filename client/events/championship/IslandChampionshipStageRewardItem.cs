namespace Tidewarden.Client;

/// <summary>
/// The three stages as a bar in as many pieces, each with a box at its end. A reached box bounces and is opened at a touch; any other
/// tells what it holds.
/// </summary>
public sealed class IslandChampionshipStageRewardItem : Component
{
    private const int RewardNum = 3;

    [Bound] private Image[] _sliders = [];
    [Bound] private Node[] _dots = [];
    [Bound] private Text[] _stages = [];

    /// <summary>Its children are the slots, each with a "Box".</summary>
    [Bound] private Node _boxPaTrans = null!;

    /// <summary>Shown where there are no stages.</summary>
    [Bound] private List<Node> _notStageShowGoList = [];

    private readonly List<StageRewardBox> _processBoxList = [];
    private readonly Listeners _listeners = new();
    private int _totalScore;

    private static List<IslandChampionshipStageReward> StageList => IslandChampionshipMgr.Instance.Data.StageRewardList;

    /// <summary>Brings the bar and its boxes up to date. Where there are no stages, it is hidden.</summary>
    public void SetItems()
    {
        bool shown = StageList.Count >= RewardNum && IslandChampionshipMgr.Instance.StageRewardOpend;
        foreach (Node other in _notStageShowGoList) other.SetActive(!shown);
        Node.SetActive(shown);
        if (!shown) return;
        _totalScore = IslandChampionshipMgr.Instance.Data.SelfRankData.actScore;
        SetSlider();
        Run(SetBox());
    }

    protected override void OnEnable()
    {
        _listeners.On(EventNames.IslandChampionStageRewardChange, SetItems);
        SetItems();
    }

    protected override void OnDisable()
    {
        _listeners.Clear();
        StageRewardBubble.Hide();
    }

    private void SetSlider()
    {
        int reached = 0;
        for (int i = 0; i < RewardNum; i++)
        {
            IslandChampionshipStageReward stage = StageList[i];
            _dots[i].SetActive(_totalScore >= stage.needScore);
            _stages[i].Value = $"{stage.needScore}";
            _sliders[i].Fill = stage.hasOpend ? 1 : Math.Max(0, _totalScore - reached) / (float)(stage.needScore - reached);
            reached = stage.needScore;
        }
    }

    private IEnumerator SetBox()
    {
        if (_processBoxList.Count == 0)
            _processBoxList.AddRange(_boxPaTrans.Children.Select((slot, index) => new StageRewardBox(slot, "Opend", () => OnStageBoxClick(index))));
        yield return null; // an animator that has just been switched on begins anew
        for (int i = 0; i < RewardNum; i++)
        {
            IslandChampionshipStageReward stage = StageList[i];
            _processBoxList[i].Status = stage.hasOpend ? RewardStatus.HasGot
                : _totalScore < stage.needScore ? RewardStatus.CanNotGet
                : RewardStatus.CanGet;
            _processBoxList[i].Animator.Play(_processBoxList[i].Status == RewardStatus.CanGet ? "Loop" : "Normal");
        }
    }

    private void OnStageBoxClick(int index)
    {
        if (StageRewardBubble.ShowingIndex == index)
        {
            StageRewardBubble.Hide();
            return;
        }

        if (index is < 0 or >= RewardNum) return;
        StageRewardBox box = _processBoxList[index];
        if (box.Status == RewardStatus.CanGet) CoroutineProxy.Start(IslandChampionshipMgr.Instance.GetStageReward(index));
        else Run(StageRewardBubble.Show(box.Slot, StageList[index].rewardData, index));
    }
}
