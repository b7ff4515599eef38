namespace Tidewarden.Client;

/// <summary>The help for a player whose island was wrecked while they were away: friends sail up and rebuild it.</summary>
public sealed class BrokeProtect : Component
{
    private const int Helpers = 5;

    private static BrokeProtect? s_broke;

    [Bound] private HeadImage[] _headImgs = [];

    private readonly List<string> _headPicList = [];
    private int[] _buildList = [];
    private Param _param = null!;
    private GameAssetRequest? _request;

    /// <summary>A routine: ends when the reward has been asked for. A refusal ends the help without a word.</summary>
    public static IEnumerator Show(Param param)
    {
        if (s_broke.Alive() is { } running)
        {
            running._param = param;
            yield break;
        }

        GameAssetRequest request = GameAssets.LoadAsync<Template>("BrokeProtect/BrokeProtect");
        yield return Global.Camera?.Play(CameraStatus.Build);
        yield return request;
        if (request.As<Template>() is not { } template || Global.Canvas is not { } canvas)
        {
            request.Unload();
            yield break;
        }

        BuildMgr.Instance.HandleUIBuildVisibility(visible: false, animate: false);
        s_broke = template.Instantiate(canvas.Content.Node, active: false).Require<BrokeProtect>();
        s_broke._param = param;
        s_broke._request = request;
        GameStateUtils.ActiveLoadingUntil(CoroutineProxy.Start(s_broke.Request()));
    }

    public void OnShowBuildEffect(int index)
    {
        if (_buildList.Contains(index)) EventCenter.Invoke(EventNames.RecoverBuilding, index);
    }

    public void OnEffectFinish(bool showGuide)
    {
        EventCenter.Invoke(EventNames.RefreshUIMain);
        if (showGuide) SetScreenFree(true);

        // The guide presents the reward, but one that counts as finished never starts.
        if (showGuide && !GuideMgr.Instance.IsGuideFinish(GuideID.BrokeProtect))
            GuideMgr.Instance.ActiveGuide(GuideID.BrokeProtect, _param);
        else _param.Reward?.Display(_param.Reward.HasRewardToDisplay);
        Clean();
    }

    private static void SetScreenFree(bool free)
    {
        GameStateMgr states = GameStateMgr.Instance;
        states.InputEnabled.SetValue(free, GameStateChannel.BrokeProtect);
        states.UIMainVisible.SetValue(free, GameStateChannel.BrokeProtect);
        if (free) states.BuildButtonVisible.SetValue(true, GameStateChannel.BrokeProtect);
    }

    private static List<T> Shuffled<T>(IEnumerable<T> items)
    {
        List<T> list = [.. items];
        Chance.Show.Shuffle(list);
        return list;
    }

    private IEnumerator Request()
    {
        HTTPOperation request = HTTP.Submit(_param.RewardUrl);
        yield return request;
        JsonObject? reply = request.GetJsonData();
        if (reply.GetRequestRet() == 0) ParseProtectReward(reply);
        else Clean();
    }

    private void ParseProtectReward(JsonNode? reply)
    {
        SetHeadPicList(reply);
        ResetHeads();
        _param.Reward = new RewardDisplayInfo(reply.GetJson("data"));

        JsonNode? planet = reply.GetJson("planet");
        var rebuilt = new IslandData { islandId = Global.islandData.islandId };
        rebuilt.ParseBuildings(planet, isSelf: false);
        Global.userData.Star.ReadTotal(planet);
        _buildList = planet.HasKey("building") ? Global.islandData.SlotsDifferingFrom(rebuilt) : [];
        Global.islandData.ParseBuildings(planet, isSelf: true);
        CoroutineProxy.Start(PlayEffect());
    }

    private void SetHeadPicList(JsonNode? reply)
    {
        _headPicList.Clear();
        IEnumerable<FriendData> friends = Shuffled(FriendMgr.Instance.GetAllFriendList()).Take(Helpers);
        _headPicList.AddRange(friends.Where(friend => friend.BaseData.Uid > 0).Select(friend => friend.BaseData.HeadUrl));
        IEnumerable<JsonNode?> others = Shuffled(reply.GetArray("friendHelpList")).Take(Helpers - _headPicList.Count);
        _headPicList.AddRange(others.Select(helper => helper.GetString("fbPic")));
    }

    private void ResetHeads()
    {
        foreach ((HeadImage head, string address) in _headImgs.Zip(_headPicList)) head.SetHead(address);
    }

    private IEnumerator PlayEffect()
    {
        if (_buildList.Length == 0)
        {
            OnEffectFinish(showGuide: false);
            yield break;
        }

        SetScreenFree(false);
        Node.SetActive(true);
        AudioPlayer.Play("BrokenProtect.mp3");
        yield return Global.Camera?.Play(CameraStatus.BrokeProtect);
    }

    private void Clean()
    {
        BuildMgr.Instance.HandleUIBuildVisibility(visible: true, animate: true);
        Node.Destroy();
        s_broke = null;
        _request?.Unload();
    }

    /// <summary>The open parameter of <see cref="UIBrokeProtect"/>.</summary>
    public sealed record Param(int Level, string RewardUrl)
    {
        /// <summary>Null until the server has granted it.</summary>
        public RewardDisplayInfo? Reward { get; set; }
    }
}

/// <summary>Hands the events of the rebuilding's clip to the <see cref="BrokeProtect"/> above it.</summary>
public sealed class BrokeProtectAniReceiver : Component
{
    private BrokeProtect _brokeProtect = null!;

    public void OnShowBuildEffect(int index) => _brokeProtect.OnShowBuildEffect(index);

    public void OnEffectFinish() => _brokeProtect.OnEffectFinish(showGuide: true);

    protected override void Awake() => _brokeProtect = Node.GetAbove<BrokeProtect>()!;
}
