namespace Tidewarden.Client;

/// <summary>One stage: the score that completes it, and a reward on either side of the bar.</summary>
public sealed class UIUnionTargetLevelItem : Component
{
    private const string Jumping = "Reward_Idle", Still = "Reward_NotJump";

    [Bound] private Image _scoreState = null!, _islandState = null!;
    [Bound] private Sprite _lockSprite = null!, _claimedSprite = null!;
    [Bound] private Button _scoreButton = null!, _islandButton = null!;
    [Bound] private Text _score = null!, _unlockIslandText = null!;
    [Bound] private List<RewardPreviewItem> _scoreRewards = [], _islandRewards = [];
    [Bound] private Node _unlockIsland = null!;

    private UIUnionTargetPanel? _panel;

    public UnionTargetLevelData Data { get; private set; } = new();

    public void Init(UnionTargetLevelData data, UIUnionTargetPanel panel)
    {
        Data = data;
        _panel = panel;
        _score.Value = data.IslandRewardState == RewardState.Missed ? Language.GetText("UI.Union.Target.rewardMiss") : $"{data.Score}";
        data.ScoreReward.ShowForRewardPreviewItem(_scoreRewards);
        data.IslandReward.ShowForRewardPreviewItem(_islandRewards);
        SetState();
        _unlockIslandText.Value = Language.GetText("UI.Union.Target.unlockIsland", data.islandId);
        _unlockIsland.SetActive(Global.islandData.islandId < data.islandId);
    }

    public void SetState()
    {
        if (Data.stage == 0) return;
        Show(Data.ScoreRewardState, _scoreState, _scoreButton);
        Show(Data.IslandRewardState, _islandState, _islandButton);
    }

    protected override void Awake()
    {
        _scoreButton.Clicked += () => OnClick(Data.ScoreRewardState, UnionTargetMgr.Instance.ClaimScoreReward);
        _islandButton.Clicked += () => OnClick(Data.IslandRewardState, UnionTargetMgr.Instance.ClaimIslandReward);
    }

    private void Show(RewardState state, Image mark, Button button)
    {
        mark.Node.SetActive(state != RewardState.CanClaim);
        mark.Sprite = state == RewardState.Claimed ? _claimedSprite : _lockSprite;
        button.Interactable = state != RewardState.Claimed;
        string motion = state == RewardState.CanClaim ? Jumping : Still;
        foreach (Animator animator in button.Node.AllBelow<Animator>())
        {
            if (animator.State != motion) animator.Play(motion);
        }
    }

    private void OnClick(RewardState state, Action<int, Action<bool>?> claim)
    {
        if (_panel is not { } panel) return;
        if (state == RewardState.Missed) TopTip.Show(Language.GetText("UI.Union.Target.missTip"));
        else if (state == RewardState.Locked && !Data.HasUnionLevel) panel.Scroll2LockPos();
        else if (state == RewardState.CanClaim)
        {
            claim(Data.stage, _ =>
            {
                if (IsDestroyed) return;
                panel.SetBtnClaimAllState();
                SetState();
            });
        }
    }
}
