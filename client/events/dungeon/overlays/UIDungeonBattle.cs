namespace Tidewarden.Client;

/// <summary>A battle's shells, its clock, and what everybody has done to the monster.</summary>
public sealed class UIDungeonBattle : DungeonOverlay<UIDungeonBattle>
{
    private const string DungeonBattleUIPath = "DynamicModules/Dungeon/Other/UI_DungeonBattle";
    private const int ClockFrames = 30;

    [Bound] private Template _item = null!;
    [Bound] private Node _list = null!, _extraRewardDesc = null!, _clock = null!;
    [Bound] private Text _timeRemainText = null!, _shellNum = null!, _extraRewardText = null!;
    [Bound] private Button _shellButton = null!, _extraReward = null!;
    [Bound] private Skeleton _effect = null!;
    [Bound] private Rect _listUI = null!, _shellUI = null!;

    private int _currentExtraReward;
    private Routine? _effectRoutine;

    [Bound] public Button InviteBtn { get; private set; } = null!;

    private static DungeonMgr Mgr => DungeonMgr.Instance;

    private static DungeonData Data => DungeonMgr.Instance.Data!;

    public static IEnumerator Init() => Create(DungeonBattleUIPath, active: true);

    public void SetVisible(bool value)
    {
        if (!Slide(value && IsExtraVisible && Mgr.IsInBattle())) return;
        _clock.SetActive(visible); // it stands in the middle, and would stay until the panels have gone
        if (!visible) return;
        _currentExtraReward = Data.joinExtraRewardRate;
        _extraRewardDesc.SetActive(false);
        _effect.Node.SetActive(false);
        InviteBtn.Node.SetActive(Mgr.IsStage(DungeonStage.InMyBattle) && !Data.isGuiding);
        RefreshClock();
        RefreshView();
    }

    protected override void Awake()
    {
        base.Awake();
        AddPanel(_listUI, new Vector2(0, 350));
        AddPanel(_shellUI, new Vector2(160, 0));
        _shellButton.Clicked += UIDungeonMain.BuyShells;
        InviteBtn.Clicked += InviteFriend;
        _extraReward.Clicked += () => _extraRewardDesc.Restart();
        Listeners.On(EventNames.ExitDungeonBattle, () => SetVisible(false));
        Listeners.On(EventNames.DungeonBattleViewUpdate, RefreshView);
        Listeners.On(DungeonMgr.ShellChangeEventName, RefreshView);
        Listeners.On(GameStateMgr.Instance.UIExtraVisible, SetVisible);
    }

    protected override void Start() => SetVisible(true);

    protected override void Update()
    {
        if (Time.Frame % ClockFrames == 0 && visible) RefreshClock();
    }

    private static void InviteFriend()
    {
        if (!Mgr.IsStage(DungeonStage.InMyBattle)) return;
        if (Data.joinRemainHp < 1) TopTip.Show(Language.GetText("UI.Dungeon.Battle.Complete"));
        else CoroutineProxy.Start(UIDungeonInvite.Init());
    }

    private void RefreshClock()
    {
        if (!DungeonSceneManager.IsBossDeafeat) _timeRemainText.Value = DungeonSceneManager.GetBattleExpireStr;
    }

    private void RefreshView()
    {
        if (!visible || Mgr.Data is null) return;
        List<DungeonDamageInfo> fighters = Data.damageList;
        while (_list.Children.Count < fighters.Count) _item.Instantiate(_list);
        while (_list.Children.Count > fighters.Count) _list.Children[^1].DestroyNow();
        for (int i = 0; i < fighters.Count; i++)
        {
            // A row moves to its fighter's new place, so that it can be seen to climb.
            if (_list.Children.FirstOrDefault(row => Row(row).DamageInfo?.uid == fighters[i].uid) is { } own)
                own.SiblingIndex = i;
            Row(_list.Children[i]).Init(fighters[i], fighters[i].hasChange);
            if (fighters[i].hasChange && Data.joinExtraRewardRate != _currentExtraReward)
            {
                _currentExtraReward = Data.joinExtraRewardRate;
                _effectRoutine?.Stop();
                _effectRoutine = Run(PlayExtraRewardEffect());
                Row(_list.Children[i]).PlayExtraRewardEffect();
            }

            fighters[i].hasChange = false;
        }

        _extraReward.Node.SetActive(Data.joinExtraRewardRate > 0);
        _extraRewardText.Value = $"+{Data.joinExtraRewardRate}%";
        _shellNum.Value = $"{Data.shellNum}/{Data.shellNumEveryDay}";

        static UIDungeonFriendDamageItem Row(Node row) => row.Require<UIDungeonFriendDamageItem>();
    }

    private IEnumerator PlayExtraRewardEffect()
    {
        _effect.ClearAll();
        yield return Wait.EndOfFrame;
        _effect.Node.SetActive(true);
        _effect.Play("animation", loop: true);
        yield return _effect.RoundEnd();
        _effect.Node.SetActive(false);
    }
}

/// <summary>A fighter and the damage done.</summary>
public sealed class UIDungeonFriendDamageItem : Component
{
    private const int NameLength = 3;

    [Bound] private Text _damageText = null!, _nickText = null!;
    [Bound] private Animator _cannonIcon = null!;
    [Bound] private Node _nickEffectGo = null!;

    public DungeonDamageInfo? DamageInfo { get; private set; }

    /// <param name="damageChange">Fires the row's little cannon.</param>
    public void Init(DungeonDamageInfo? damageInfo, bool damageChange)
    {
        if (damageInfo is null) return;
        DamageInfo = damageInfo;
        _nickText.Value = Utils.ShortenNick(damageInfo.name, NameLength);
        _damageText.Value = $"{damageInfo.damage}";
        if (damageChange) _cannonIcon.SetTrigger("show");
    }

    public void PlayExtraRewardEffect()
    {
        _nickEffectGo.GetBelow<Text>()!.Value = _nickText.Value;
        _nickEffectGo.Restart();
    }

    protected override void OnDisable() => _nickEffectGo.SetActive(false);
}
