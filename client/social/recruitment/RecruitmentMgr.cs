namespace Tidewarden.Client;

/// <summary>The crew: friends who have joined take posts in it, and add to what the player wins.</summary>
public sealed class RecruitmentMgr : ComponentSingleton<RecruitmentMgr>
{
    private const string TipTemplate = "ActivityCenter/Recruitment/UIRecruitmentTip";
    private const int GuidePriority = -20;
    private const float PresentDelay = 0.1f;

    private readonly Listeners _listeners = new();
    private int _curShowRecruitCardIndex;
    private bool _isPresenting;
    private readonly GameTask _recruitGuideTask =
        new(static () => GuideMgr.Instance.PlayGuide(GuideID.Recruitment), GuidePriority, static () => GameStateMgr.Instance.ContentEnabled.Value);
    private GameAssetRequest? _recruitmentTipRequest;
    private RecruitmentTip? _recruitmentTip;

    public RecruitData recruitData { get; private set; } = new();

    /// <summary>The same posts, empty: the guide shows them.</summary>
    public RecruitData recruitFakeData => new(recruitData.recruitCardDataList.Select(static slot => new RecruitCardData(slot)));

    /// <summary>The stars that a friend needs to take a post.</summary>
    public int ActiveStar { get; private set; }

    public bool isDataBack { get; private set; }

    public bool isGuideFinish { get; internal set; }

    /// <summary>A routine.</summary>
    public IEnumerator RequestData()
    {
        HTTPOperation request = HTTP.Submit(URLs.ActionDetail, new Form { ["id"] = ActivityName.Recruitment }, processErrorCodeByDefault: true);
        yield return request;
        JsonObject? reply = request.GetJsonData();
        if (reply.GetRequestRet() == 0)
        {
            isDataBack = true;
            ActiveStar = reply.GetInt("activeStar");
            _curShowRecruitCardIndex = 0;
            recruitData = new RecruitData(reply.GetJson("data"));
            ActivityCenterMgr.Instance.RefreshActivityNotice(ActivityName.Recruitment);
        }

        GameGeneralMiniLogicMgr.Instance.GetRewardConfig(ShareRewardName.Recruitment, requestOnNoData: true);
    }

    /// <summary>A routine: confirms a friend, who works from then on.</summary>
    public IEnumerator ActiveRecruit(RecruitCardData slot, Action<bool>? callback = null)
    {
        HTTPOperation request = HTTP.Submit(URLs.ActiveRecruitcard, new Form { ["fUid"] = slot.uid }, processErrorCodeByDefault: true);
        yield return request;
        bool isDone = request.GetJsonData().GetRequestRet() == 0;
        if (isDone) slot.recruitCardStatus = RecruitCardStatus.Working;
        callback?.Invoke(isDone);
    }

    /// <summary>A routine: dismisses a friend.</summary>
    public IEnumerator FireRecruit(RecruitCardData slot, Action<bool>? callback)
    {
        HTTPOperation request = HTTP.Submit(URLs.FireRecruitment, new Form { ["fUid"] = slot.uid }, processErrorCodeByDefault: true);
        yield return GameStateUtils.ActiveLoadingUntil(request);
        bool isDone = request.GetJsonData().GetRequestRet() == 0;
        if (isDone) slot.Leave();
        callback?.Invoke(isDone);
    }

    /// <summary>Opens the crew's window; the first time a guide does.</summary>
    public void ShowRecruit()
    {
        isGuideFinish = GuideMgr.Instance.IsGuideFinish(GuideID.Recruitment);
        if (isGuideFinish)
        {
            UIManager.Open(WinID.UIRecruitment);
            return;
        }

        UIManager.Instance.CloseWin(WinID.UIActionActivity);
        _recruitGuideTask.Invoke();
    }

    /// <summary>A routine: presents the next friend who waits. The card's closing asks for the one after.</summary>
    public IEnumerator ShowRecruitCard()
    {
        if (_isPresenting) yield break;
        List<RecruitCardData> waiting = recruitData.recruitCardActiveDataList;
        if (_curShowRecruitCardIndex >= waiting.Count)
        {
            ActivityCenterMgr.Instance.RefreshActivityNotice(ActivityName.Recruitment);
            yield break;
        }

        _isPresenting = true;
        try
        {
            yield return Wait.Seconds(PresentDelay);
            yield return UIManager.Instance.OpenWin(WinID.UIRecruitmentCard, null, waiting[_curShowRecruitCardIndex]);
            _curShowRecruitCardIndex++;
        }
        finally
        {
            _isPresenting = false;
        }
    }

    /// <summary>A routine: shows for some seconds what a recruit has added to a win, or saved.</summary>
    /// <param name="json">A reply's "buff".</param>
    public IEnumerator ParaseEarnings(JsonNode? json, float showTime)
    {
        if (json is null) yield break;
        RecruitCardData slot = recruitData.GetRecruitCardData((RecruitCardType)json.GetInt("type"));
        if (!slot.IsFilled) yield break;
        if (_recruitmentTip.Alive() is null)
        {
            yield return _recruitmentTipRequest ??= GameAssets.LoadAsync<Template>(TipTemplate);
            if (_recruitmentTip.Alive() is null) MakeTip();
        }

        if (_recruitmentTip.Alive() is not { } tip) yield break;
        slot.RefreshFriend();
        tip.Node.LocalPosition = TipPosition(slot.recruitCardType);
        string sign = slot.recruitCardType == RecruitCardType.Foreman ? "-" : "+";
        tip.Init(slot.FriendHeadUrl, slot.RecruitEarningsTip, sign + Utils.FormatMoneyString(json.GetString("value")));
        yield return tip.Show(showTime);
    }

    /// <summary>Reports the guide as finished. Called when it begins, so that it never comes twice.</summary>
    public void ReportFinishGuide() => GuideMgr.Instance.ReportGuide(GuideID.Recruitment);

    public override void ClearDataAndStatus()
    {
        recruitData = new();
        isDataBack = false;
        isGuideFinish = false;
        _curShowRecruitCardIndex = 0;
    }

    protected override void OnAwake() => _listeners.On(EventNames.FriendListChanged, () =>
    {
        bool hasLostOne = recruitData.recruitCardDataList.Exists(static slot => slot.IsFilled && !FriendMgr.Instance.HasFriendExceptUnion(slot.uid));
        if (hasLostOne && ActivityCenterMgr.Instance.IsActivityShow(ActivityName.Recruitment)) Run(LoadAnew());
    });

    protected override void OnDestroy()
    {
        _listeners.Clear();
        _recruitmentTipRequest?.Unload();
    }

    [Push("recruitment")]
    private static void OnPush(JsonObject push) => Instance.ReceiveRecruit(push);

    /// <summary>A recruit's friendship has ended, and the post with it.</summary>
    private IEnumerator LoadAnew()
    {
        yield return RequestData();
        EventCenter.Invoke(EventNames.RefreshRecruitment);
    }

    private void ReceiveRecruit(JsonObject push)
    {
        RecruitCardData slot = recruitData.GetRecruitCardData((RecruitCardType)push.GetInt("type"));
        slot.SetFriendInfo(push);
        if (!slot.IsFilled)
        {
            slot.Take(push.GetInt("fUid"));
            slot.recruitCardStatus = RecruitCardStatus.Activite;
            recruitData.recruitCardActiveDataList.Add(slot);
            ActivityCenterMgr.Instance.RefreshActivityNotice(ActivityName.Recruitment);
        }
        else if (push.GetInt("isBack") == 1) slot.recruitCardStatus = RecruitCardStatus.Working;
    }

    private static Vector3 TipPosition(RecruitCardType post)
    {
        float y = post switch
        {
            RecruitCardType.Foreman => -106, // above the cards of the buildings
            RecruitCardType.Accountant => -184, // between the amount and the words of a raid's result
            _ => -320, // beside the spin button
        };
        return new Vector3(-160, y, 0);
    }

    private void MakeTip()
    {
        if (_recruitmentTipRequest?.As<Template>() is not { } template || Global.Canvas is not { } canvas) return;
        _recruitmentTip = template.Instantiate<RecruitmentTip>(canvas.Top.Node);
        _recruitmentTip.Node.LocalScale = Vector3.One;
    }
}
