using System.Globalization;

namespace Tidewarden.Client;

/// <summary>Runs a raid, from the spin that granted it to the return to the wheel.</summary>
public sealed class StealController : Component
{
    public const int StealTargetCount = 3;

    private const float LeadInSeconds = 2.82f;
    private const int NoIsland = -1;

    [Bound] public Island[] islands = [];

    private readonly StealData[] _stealDatas = new StealData[StealTargetCount];
    private readonly Listeners _listeners = new();
    private StealStage _stage = null!;
    private ShareWatch _share = null!;
    private StealShow? _show;
    private HighHorizon? _horizon;
    private int _targetIslandIndex = NoIsland, _multiple = 1;
    private bool _isRequesting;

    public StealStatus Status
    {
        get;
        private set
        {
            if (field == value) return;
            field = value;
            foreach (Island island in islands) island.HideEffectActive = value != StealStatus.Inactive;

            // Auto play must not spin between the camera's return and the end of the round.
            GameStateMgr.Instance.WheelButonEnabled.SetValue(value == StealStatus.Inactive, GameStateChannel.Steal);
            EventCenter.Invoke(EventNames.StealStatus, value);
        }
    }

    public CashKingPanel? CashKingPanel => _stage.CashKingPanel;

    private static GameCamera Rig => Global.Camera!;

    /// <summary>Prepares the round of a spin's result; false when that names fewer than three islands, which lets the wheel go at once.</summary>
    public bool Initialize(JsonNode? dataJson, int multiple)
    {
        IslandData[] targets = [.. dataJson.GetArray("stealTarget").Take(StealTargetCount).Select(target => new IslandData(target))];
        if (targets.Length < StealTargetCount) return false;
        _multiple = Math.Max(1, multiple);
        foreach (IslandData target in targets) Utils.LoadHeadImage(target.PlayerData.HeadUrl);
        _stage.Prepare(targets, OnIslandsShown);
        UISkillSelector.CleanUsing();
        return true;
    }

    public SandHeap HeapOf(int index) => _stage.HeapOf(index);

    /// <summary>Takes an island as the one to raid, unless one is taken already.</summary>
    public void OnSelect(int index)
    {
        Status = StealStatus.Stealing;
        if (_targetIslandIndex == NoIsland) _targetIslandIndex = index;
        SetChoiceShown(false);
        UISkillSelector.Hide();
    }

    public void ResetTargetIslandIndex() => _targetIslandIndex = NoIsland;

    /// <summary>Takes the king's panel and the island buttons away, or brings them back.</summary>
    public void SetChoiceShown(bool shown)
    {
        if (shown)
        {
            CashKingPanel?.Show();
            CashKingPanel?.OnStealSelectShow();
            Run(StealSelect.Show());
            return;
        }

        StealSelect.Hide();
        CashKingPanel?.OnSelect();
    }

    /// <summary>The callback gets the reply, or null, and must hand it to <see cref="OnRequestSteal"/>.</summary>
    public void RequestSteal(Action<JsonNode?> callback)
    {
        if (_isRequesting) return;
        _isRequesting = true;
        var form = new Form { ["id"] = _targetIslandIndex };
        if (UISkillSelector.IsUsingAnyPet) form.Add("pid", UISkillSelector.UsingId);
        Run(HTTP.StartSubmit(URLs.StealRequest, form, (json, _) => callback(json), processErrorCodeByDefault: true));
    }

    /// <summary>A routine: plays the round from the reply, or goes back to the choice if none came.</summary>
    public IEnumerator OnRequestSteal(JsonNode? json)
    {
        _isRequesting = false;
        if (!json.HasKey("ret"))
        {
            NetUtils.BadNetwork();
            yield return ChooseAgain();
            yield break;
        }

        if (json.HasKey("money")) Global.userData.Money.SyncTotal(json.GetLong("money"), json);
        int code = json.GetRequestRet();
        if (code != 0)
        {
            PetMgr.Instance.LoadDatas(); // an earlier dig may have been carried out, with its pet, although its answer was lost
            Fail("Error Callback on Steal. ret:" + code);
        }
        else yield return OnSuccess(json.GetJson("data"));

        if (UISkillSelector.UsingId is not (PetID.goldFish or PetID.octopus)) // any other pet counts like none, as on the server
            EventCenter.Invoke(EventNames.ActivityStatistic, StatisticNames.StealNoPet);
    }

    /// <summary>Reads who was where, and returns the cash king's island; 0 when none is his.</summary>
    public int SetStealInfo(JsonNode? json)
    {
        JsonNode?[] entries = json.GetArray("stealInfo");
        for (int i = 0; i < StealTargetCount; i++)
        {
            _stealDatas[i] = new StealData();
            _stealDatas[i].Parse(entries.ElementAtOrDefault(i));
        }

        return Math.Max(0, Array.FindLastIndex(_stealDatas, static target => target.cashKing));
    }

    public void Deactivate()
    {
        StealSelect.Destroy();
        UISkillSelector.Destroy();
        _show?.Clear();
        _stage.Clear();
        _horizon?.Rest();
        Array.Clear(_stealDatas);
        _show = null;
        _horizon = null;
        _isRequesting = false;
        _share.IsSharing = false;
        _targetIslandIndex = NoIsland;
    }

    [OnLogin(LoginStep.MainScene)]
    internal static void Place() => MainSceneLayout.Place("Common/Attack/StealIslands", Global.MainScene, MainSceneLayout.RaidSite);

    protected override void Awake()
    {
        Global.stealController = this;
        Global.stealIslands = islands;
        _stage = new StealStage(this);
        _share = new ShareWatch(this, OnConfirm);
    }

    protected override void Start() => _stage.HideIslands();

    protected override void OnEnable()
    {
        _listeners.On(EventNames.ToSteal, OnToSteal);
        _listeners.On<int>(EventNames.IslandButtonClick, OnIslandButtonClick);
    }

    protected override void LateUpdate() => _horizon?.Follow();

    protected override void OnDisable() => _listeners.Clear();

    protected override void OnDestroy() => Deactivate();

    protected override void OnApplicationPause(bool paused) => _share.OnApplicationPause(paused);

    private static void UpdateCashKing(JsonNode? data)
    {
        bool isChanged = data.GetBool("king") || data.GetInt("isChanged") == 1;
        if (!isChanged || data.GetJson("nextTarget") is not { } next) return;
        Global.wheelData.cashKing = new StealCashKingInfo(next);
        EventCenter.Invoke(EventNames.CashKingChange, false);
    }

    private void OnToSteal()
    {
        if (Status == StealStatus.Inactive && (NavigationMgr.Instance.IsOnWheelPage || Rig.Status == CameraStatus.StealPrepare))
        {
            _share.Cancel();
            Run(Steal());
        }
        else
        {
            Debug.LogError($"Steal at error status. StealStatus:{Status} CameraStatus:{Rig.Status}");
        }
    }

    private IEnumerator Steal()
    {
        yield return null;
        if (!_stage.IsInitialized) Debug.LogWarning("Steal initialize is too slow.");
        while (!_stage.IsInitialized) yield return null;
        Status = StealStatus.Prepare;
        CashKingPanel?.OnSteal();
        _horizon = new HighHorizon(Rig.GetCamera(GameCamera.Dynamic));

        GameStateMgr.Instance.UIMainVisible.SetValue(false, GameStateChannel.Steal);
        EventCenter.Invoke(EventNames.UIMainBuyActive, false);
        UINavigationPage.ShowNaviationPage(isShow: false, needAni: false);
        yield return Rig.Play(CameraStatus.Wheel);
        EventCenter.Invoke(EventNames.ShowStealEffectOnWheel);
        yield return Wait.Seconds(LeadInSeconds);
        yield return Rig.Play(CameraStatus.StealPrepare);

        CashKingPanel?.CopyHead();
        Status = StealStatus.Ready;
        UIBetGainAnim.Open(_multiple);
    }

    private void OnIslandsShown()
    {
        Run(StealSelect.Show());
        CoroutineProxy.Start(UISkillSelector.Show([.. PetMgr.Instance.StealShows]));
        CashKingPanel?.OnStealSelectShow();
    }

    private void OnIslandButtonClick(int index)
    {
        if (Status != StealStatus.Ready) return;
        OnSelect(index);
        HeapOf(index).SetDigging(true);
        RequestSteal(reply => Run(OnRequestSteal(reply)));
    }

    private IEnumerator ChooseAgain()
    {
        if (_targetIslandIndex != NoIsland) HeapOf(_targetIslandIndex).SetDigging(false);
        ResetTargetIslandIndex();
        while (CashKingPanel is { Node.Active: true }) yield return null;
        Status = StealStatus.Ready;
        SetChoiceShown(true);
        Run(UISkillSelector.Show());
    }

    private IEnumerator OnSuccess(JsonNode? data)
    {
        SetStealInfo(data);
        UpdateCashKing(data);
        _show = new StealShow(this, _stage, _stealDatas, _targetIslandIndex, data, _multiple);
        yield return _show.Play();
        Status = StealStatus.Stole;
        yield return Wait.Seconds(_multiple < 2 ? 1 : 2);

        Run(ConfirmPanel.Show(FormatParms(data, _show.Target)));
        Global.userData.Money.ResumeValueOnShow();
        Run(RecruitmentMgr.Instance.ParaseEarnings(data.GetJson("buff"), 2));
        EventCenter.Invoke(EventNames.ActivityStatistic, data.GetBool("king") ? StatisticNames.StealCashKing : StatisticNames.StealNormal);
    }

    private ConfirmParms FormatParms(JsonNode? data, StealData target)
    {
        var parms = new ConfirmParms();
        parms.SetInfoForSteal(data);
        SceneSubsidyMgr offers = SceneSubsidyMgr.Instance;
        if (target.cashKing && offers.IsTriggerAble(SceneSubsidyType.StealLittle)
            && target.money < offers.GetSceneData(SceneSubsidyType.StealLittle).GetIntExtraParam())
        {
            parms.OnConfirm = () => ShowOffer(target);
            parms.showShare = false;
        }
        else
        {
            parms.OnConfirm = OnConfirm;
            parms.OnShare = () => OnShare(target);
        }

        parms.SetContent(target.cashKing ? "StealResult.suc" : "StealResutl.fail", target.PlayerData.Name, data.GetLong("addMoney"));
        if (target.cashKing) parms.shareType = ShareType.StealCK;
        else parms.showShare = false;
        return parms;
    }

    private void OnConfirm()
    {
        if (Status == StealStatus.Stole) BackToWheel();
    }

    private void OnShare(StealData target)
    {
        if (Status != StealStatus.Stole || !target.cashKing) return;
        _share.IsSharing = true;
        var share = new ShareParam(ShareType.StealCK, ShareOpenType.Initiative, ShareWay.Either, ShareActive.Share, _ => ShareCallBack(), target);
        PlatformSocialMgr.Instance.Share(share);
    }

    private void ShowOffer(StealData target)
    {
        _share.IsSharing = true;
        string coins = target.money.ToString(CultureInfo.InvariantCulture);
        SceneSubsidyMgr.Instance.Trigger(SceneSubsidyType.StealLittle, (_, _) => ShareCallBack(), isAuto: true, coins);
    }

    private void ShareCallBack()
    {
        _share.IsSharing = false;
        OnConfirm();
    }

    private void Fail(string message)
    {
        Debug.LogError(message);
        Global.userData.Money.ResumeValueOnShow();
        if (Status is not (StealStatus.Inactive or StealStatus.Backing)) Run(Return());
    }

    private void BackToWheel()
    {
        Status = StealStatus.Backing;
        Run(Return());
    }

    private IEnumerator Return()
    {
        yield return EmojiHelper.DestroyItem(_show?.Emoji);
        Rig.Node.GetBelow<PetModel>()?.Node.Destroy();
        StealSelect.Hide();
        UISkillSelector.Hide();
        _stage.UserPanel?.selectedUser.Hide();
        yield return Wait.Seconds(0.3f);

        _stage.Disperse(_targetIslandIndex, apart: false);
        UIManager.Instance.CloseWin(WinID.UIBetGainAnim);
        GameStateMgr.Instance.UIMainVisible.SetValue(true, GameStateChannel.Steal);
        yield return Rig.Play(CameraStatus.Main);
        EventCenter.Invoke(EventNames.UIMainBuyActive, true);
        Status = StealStatus.Inactive;
        Deactivate();
    }
}
