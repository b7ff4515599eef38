namespace Tidewarden.Client;

/// <summary>What the mine holds and brings, and the next grade, whose details come before its purchase.</summary>
public sealed class UISavingPot : UIWin
{
    private const int FewestGoldCanClaim = 100;

    [Bound] private Button _closeBtn = null!;
    [Bound] private UIFillSlicedImage _slider = null!;
    [Bound] private Button _claimBtn = null!;
    [Bound] private Button _levelUpgrade = null!;
    [Bound] private Button _helpBtn = null!;
    [Bound] private Popup _levelDetail = null!;
    [Bound] private Text _goldCanClaim = null!;
    [Bound] private Text _outputOneday = null!;
    [Bound] private Text _maxGold = null!;
    [Bound] private Particles _calimParticle = null!;
    [Bound] private LevelUpWin _levelUpWin = null!;
    [Bound] private UISmallWin _uiSmallWin = null!;

    private SavingPotData _potData = null!;
    private bool _onRequestLevelUp;
    private int _levelupPredicate = -1;
    private float _moneyValue = -1;

    private static bool IsTableThere => ConfigCenterMgr.Instance.GetConfig<pb.ShellConfigAry>(ConfigKeys.GoldMineConfig) is not null;

    private bool ClaimBtnEnable => _potData.Money > FewestGoldCanClaim && !SavingPotMgr.Instance.isUIOnClaim;

    private bool IsHighest => _potData.Level >= _potData.MaxLevel;

    protected override void OnAwake()
    {
        _potData = SavingPotMgr.Instance.Data!;
        _levelDetail.isPopup = false;
        _closeBtn.Clicked += Exit;
        _claimBtn.Clicked += ClaimMoney;
        _levelUpgrade.Clicked += LevelUp;
        _levelUpWin.levelUpBtn.Clicked += LevelUp;
        _helpBtn.Clicked += () => UIManager.Open(WinID.UIAssistant, UIAssistant.Scene.mapGold);
        _uiSmallWin.closeBtn.Clicked += HideLevelDetail;
    }

    protected override void OnOpen(object? openParams)
    {
        FreshView();
        Run(FreshContents());
    }

    protected override void OnClose()
    {
        base.OnClose();
        HideLevelDetail(); // left open, it would keep the top bar away from the main screen
        SavingPotMgr.Instance?.isUIOnClaim = false;

        // Also where something else closes it, such as a jump: the player must not be left in an empty mine.
        SavingPotMgr.Instance?.Exit();
    }

    public override void HandlerForBackButton()
    {
        if (_levelDetail.visible) HideLevelDetail();
        else Exit();
    }

    private void Exit()
    {
        if (IsOpened) Close();
    }

    private void FreshView()
    {
        _potData.ParseConfig(ConfigCenterMgr.Instance.GetConfig<pb.ShellConfigAry>(ConfigKeys.GoldMineConfig));
        int level = _potData.Level;
        int capacity = _potData.GetMaxStorageGold();
        int next = _potData.GetMaxStorageGold(level + 1);
        int cost = _potData.GetLevelUpCost();
        GoldTextChange();
        GoldSliderChange();
        ClaimTextStatusChange();
        LevelUpBtnTextStatusChange();

        _outputOneday.Value = Text("UI.MapGold.outputOneday", _potData.GetOutputPerDay(level));
        _maxGold.Value = Text("UI.MapGold.maxGold", capacity);
        _levelUpWin.curOutput.Value = _outputOneday.Value;
        _levelUpWin.curMaxGold.Value = _maxGold.Value;
        _levelUpWin.levelUpPrice.Value = cost == 0 ? Text("UI.MapGold.Free", 0) : Text("UI.MapGold.nextLevelCost", cost);
        _levelUpWin.curLevel.Value = Utils.FormatNum(level);
        _levelUpWin.maxLevel.Value = Utils.FormatNum(level + 1);
        _levelUpWin.nextMaxGold.Value = Text("UI.MapGold.maxGold", next);
        _levelUpWin.nextOutput.Value = Text("UI.MapGold.outputOneday", _potData.GetOutputPerDay(level + 1));
        _levelUpWin.maxGoldContainer.SetActive(capacity < next);
    }

    private static string Text(string key, int number) => Language.GetText(key, Utils.FormatNum(number));

    private IEnumerator FreshContents()
    {
        while (true)
        {
            yield return Wait.Seconds(1);
            if (!IsTableThere) continue;
            GoldTextChange();
            GoldSliderChange();
            ClaimTextStatusChange();
            LevelUpBtnTextStatusChange();
        }
    }

    private void GoldTextChange()
    {
        if (!SavingPotMgr.Instance.isUIOnClaim)
        {
            if (_moneyValue == _potData.Money) return;
            _moneyValue = _potData.Money;
            AudioPlayer.Play("Digging.mp3");
        }

        SetCanClaimNumText();
    }

    private void SetCanClaimNumText() => _goldCanClaim.Value = "$" + Utils.FormatNum((long)MathF.Ceiling(_moneyValue));

    private void GoldSliderChange()
    {
        if (!SavingPotMgr.Instance.isUIOnClaim) SetSlider(_potData.Money);
    }

    private void SetSlider(float money)
    {
        int capacity = _potData.GetMaxStorageGold();
        if (capacity > 0 && (_potData.GetOutputPerDay(_potData.Level) > 0 || money <= capacity))
            _slider.sliceFillAmount = money / capacity;
    }

    private void ClaimTextStatusChange()
    {
        if (_claimBtn.Interactable != ClaimBtnEnable) _claimBtn.Interactable = ClaimBtnEnable;
    }

    private void LevelUpBtnTextStatusChange()
    {
        // A number for each state: the buttons are only touched when it changes.
        bool canPay = _potData.GetLevelUpCost() < Global.userData.Money.Value;
        int predicate = (_onRequestLevelUp ? 5 : 0) + (IsHighest ? 2 : 0) + (canPay ? 1 : 0);
        if (predicate == _levelupPredicate) return;
        _levelupPredicate = predicate;
        _levelUpWin.levelUpPrice.Node.SetActive(!IsHighest);
        foreach (Button button in (Button[])[_levelUpgrade, _levelUpWin.levelUpBtn])
            SetColorful(button, !IsHighest && !_onRequestLevelUp);
    }

    private static void SetColorful(Button button, bool colorful)
    {
        foreach (Image image in button.Node.AllBelow<Image>()) Utils.SetImageGreyStatus(image, colorful);
    }

    private void ClaimMoney()
    {
        if (ClaimBtnEnable) GameStateUtils.DisableInputUntil(_potData.ClaimRequest(ClaimAni));
    }

    private void ClaimAni()
    {
        _calimParticle.Node.Restart();
        EventCenter.Invoke(EventNames.MapGoldClaim, _slider.Rect);
        SavingPotMgr.Instance.isUIOnClaim = true;
        ClaimTextStatusChange();
        Tween.To(_moneyValue, _potData.Money, 1, value =>
        {
            _moneyValue = value;
            SetSlider(value);
            SetCanClaimNumText();
        }).For(this).OnComplete(() => SavingPotMgr.Instance.isUIOnClaim = false);
    }

    private void LevelUp()
    {
        if (!CheckLevelUp()) return;
        if (_levelDetail.visible) GameStateUtils.DisableInputUntil(OnLevelUp());
        else CoroutineProxy.Start(_levelDetail.Show());
    }

    private bool CheckLevelUp()
    {
        string? refusal = IsHighest ? "UI.MapGold.levelMax"
            : IsTableThere ? null
            : "Common.LoadConfigFail";
        if (refusal is not null) TopTip.Show(Language.GetText(refusal));
        return refusal is null;
    }

    private IEnumerator OnLevelUp()
    {
        int cost = _potData.GetLevelUpCost(), level = _potData.Level;
        if (Global.userData.Money.Value < cost)
        {
            ShortCutManager.Instance.SetQuickPayMoney(cost);
            ShortCutManager.Instance.Show(ShopType.Money, new ReportModules(ReportPrimaryModuleID.mineShell));
            yield break;
        }

        _onRequestLevelUp = true;
        yield return GameStateUtils.ActiveLoadingUntil(_potData.RequestLevelup());
        _onRequestLevelUp = false;
        if (_potData.Level <= level) yield break;
        FreshView();
        HideLevelDetail();
        yield return Wait.Seconds(0.3f);
        SavingPotObject.Instance?.PlayMinersLevelUp();
        yield return Wait.Seconds(1);
    }

    private void HideLevelDetail() => CoroutineProxy.Start(_levelDetail.Hide());

    /// <summary>The details of the next grade.</summary>
    public sealed class LevelUpWin
    {
        /// <summary>Shown when the next grade has a larger store.</summary>
        [Bound] public Node maxGoldContainer = null!;
        [Bound] public Button levelUpBtn = null!;
        [Bound] public Text levelUpPrice = null!;
        [Bound] public Text curLevel = null!;

        /// <summary>The next grade's number.</summary>
        [Bound] public Text maxLevel = null!;
        [Bound] public Text curOutput = null!;
        [Bound] public Text nextOutput = null!;
        [Bound] public Text curMaxGold = null!;
        [Bound] public Text nextMaxGold = null!;
    }
}
