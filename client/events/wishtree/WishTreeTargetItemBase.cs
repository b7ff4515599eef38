namespace Tidewarden.Client;

/// <summary>A box on one of the two ladders. A tap opens it if it can be opened, and else tells what it holds.</summary>
public abstract class WishTreeTargetItemBase : Component
{
    [Bound] private Text _countText = null!;
    [Bound] private TapShowItem _tapShowReward = null!;
    [Bound] private Button _tap = null!;

    private readonly Listeners _listeners = new();

    private WishTreeTargetBoxStatus _status;
    private bool _hasSetupReward;

    protected static WishTreeData? Data => WishTreeMgr.Instance.Data;

    protected abstract WishTreeTargetType Type { get; }

    protected WishTreeTargetInfo Targets { get; private set; } = null!;

    protected WishTreeTargetData Target { get; private set; } = null!;

    protected int Index { get; private set; }

    public void SetItem(WishTreeTargetInfo targetInfo, int index)
    {
        Targets = targetInfo;
        Index = index;
        Target = targetInfo.targetList[index];
        Node.Name = $"{index}";
        _countText.Value = CountText(Target.Value);
        SetStatus();
    }

    public void SetStatus()
    {
        WishTreeTargetBoxStatus status = GetNewStatus();
        if (status == _status) return;
        _status = status;
        ShowStatus(status);
        _tapShowReward.HideImmediately(); // one that is still leaving would not come back
        if (status == WishTreeTargetBoxStatus.NextTarget) ShowReward();
    }

    protected abstract string CountText(int wishes);

    protected abstract WishTreeTargetBoxStatus GetNewStatus();

    protected abstract void ShowStatus(WishTreeTargetBoxStatus status);

    protected abstract void FillReward(RewardData reward);

    protected WishTreeTargetBoxStatus Unreached() =>
        Targets.IsNextTarget(Index) ? WishTreeTargetBoxStatus.NextTarget : WishTreeTargetBoxStatus.CanNotGet;

    protected override void Awake() => _tap.Clicked += OnClick;

    protected override void OnEnable()
    {
        _listeners.On<WishTreeTargetType>(EventNames.WishTreeGetTargetRewardResult, type =>
        {
            if (type == Type && Target is not null) SetStatus();
        });
    }

    protected override void OnDisable()
    {
        _listeners.Clear();
        _status = WishTreeTargetBoxStatus.None; // its animator begins anew too
    }

    private void OnClick()
    {
        if (Targets.CanGetReward(Target.Id))
            CoroutineProxy.Start(WishTreeMgr.Instance.GetTargetReward(Type, Target.Id));
        else ShowReward();
    }

    /// <summary>The next box always says what it holds.</summary>
    private void ShowReward()
    {
        _tapShowReward.Show(() =>
        {
            if (_status != WishTreeTargetBoxStatus.NextTarget) _tapShowReward.Hide();
        });
        if (_hasSetupReward) return;
        _hasSetupReward = true;
        FillReward(Target.reward);
    }
}
