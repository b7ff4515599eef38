using System.Globalization;
using pb;

namespace Tidewarden.Client;

/// <summary>A prize that the server keeps until the player has watched a film for it.</summary>
public sealed record SceneSubsidyStorageData(RewardData Reward, string Param);

/// <summary>The terms of one scene's offer, and the player's count of it. They change only by the server's word.</summary>
public sealed class SceneSubsidyData(string type = "")
{
    /// <summary>Prizes that are put aside, the first one first.</summary>
    public readonly List<SceneSubsidyStorageData> storageList = [];

    public RewardData reward = new();

    /// <summary>What the feature says of the moment; it is sent with the claim.</summary>
    public string extraReportParam = "";

    private readonly List<SceneSubsidyWayOrder> _wayOrderList = [];
    private string _extraParam = "";
    private int _adOrder, _shareOrder;
    private bool _adEnable, _shareEnable;

    public SceneSubsidyData(string type, RewardData reward) : this(type) => this.reward = reward;

    public SceneSubsidyData(VideoADPullItemRsp item) : this() => SetupStatus(item);

    private readonly record struct SceneSubsidyWayOrder(SceneSubsidyWay way, int orderValue);

    public int Id { get; private set; }
    public string Type { get; private set; } = type;

    /// <summary>How often it may be offered and rewarded; below 0 there is no limit.</summary>
    public int TriggerLimit { get; private set; } = -1;
    public int RewardLimit { get; private set; } = -1;

    public int HasTriggerTimes { get; private set; }
    public int HasRewardTimes { get; private set; }

    /// <summary>The activity that it belongs to; empty when it stands alone.</summary>
    public string BindingctivityId { get; private set; } = "";

    public int TotalTriggerTimes => HasTriggerTimes + storageList.Count;

    public bool ShareEnable => _shareEnable && _shareOrder >= 1 && SocialShareMgr.Instance.IsShareEnable(GetShareType());

    public ShareType GetShareType() => SceneSubsidyType.MapToShareType(Type);

    /// <summary>A way is open, no limit is reached, and its activity is on.</summary>
    public bool IsTriggerAble() => _wayOrderList.Count > 0 && !HasReachLimit() && IsBindingActivityOnline();

    public bool HasReachLimit() =>
        (TriggerLimit >= 0 && TotalTriggerTimes >= TriggerLimit)
        || (RewardLimit >= 0 && HasRewardTimes >= RewardLimit);

    public bool IsBindingActivityOnline() => BindingctivityId == "" || ActivityCenterMgr.Instance.IsActivityShow(BindingctivityId);

    public bool IsAdvertisingOnline() => _adEnable && _adOrder > 0;

    public bool IsAdvertisingEnable() => IsAdvertisingOnline() && IsTriggerAble();

    /// <summary>Where both ways are open they take turns, one offer each.</summary>
    public SceneSubsidyWay GetCurrentTriggerWay()
    {
        if (!IsTriggerAble()) return SceneSubsidyWay.None;
        if (!IsAdvertisingOnline()) return ShareEnable ? SceneSubsidyWay.Share : SceneSubsidyWay.None;
        return ShareEnable ? _wayOrderList[Math.Max(0, TotalTriggerTimes) % _wayOrderList.Count].way : SceneSubsidyWay.Advertising;
    }

    /// <summary>The scene's own number, such as a limit of coins; 0 when it has none.</summary>
    public int GetIntExtraParam() => StringUtils.NumberOrZero(_extraParam);

    public List<int> GetIntListExtraParam()
    {
        List<int> numbers = [];
        foreach (string piece in _extraParam.Split('|'))
            if (int.TryParse(piece, CultureInfo.InvariantCulture, out int number)) numbers.Add(number);
        return numbers;
    }

    /// <summary>Whether it has something for the window of stored prizes.</summary>
    public bool HasStorageCount()
    {
        if (Type == SceneSubsidyType.NoEnergy) return SceneSubsidyMgr.Instance.HasTriggerNoEnergyScene && IsTriggerAble();
        return storageList.Count > 0 && IsBindingActivityOnline();
    }

    public SceneSubsidyStorageData GetFirstStorageItem() =>
        storageList.Count > 0 ? storageList[0] : new SceneSubsidyStorageData(new RewardData(), "");

    public void SetupStatus(VideoADPullItemRsp item)
    {
        _adEnable = item.Ad == 1;
        _shareEnable = item.Share == 1;
        HasTriggerTimes = item.PopCount;
        HasRewardTimes = item.RewardCount;
        if (item.Cfg is { } cfg)
        {
            Id = cfg.Id;
            Type = cfg.Name;
            _extraParam = cfg.Param;
            BindingctivityId = cfg.ActionID;
            TriggerLimit = cfg.PopLimit;
            RewardLimit = cfg.RewardLimit;
            _adOrder = cfg.AdValue;
            _shareOrder = cfg.ShareValue;
            SetupOrderList();
            if (cfg.RewardList.Count > 0) reward = new RewardData(cfg.RewardList);
        }

        if (item.AdList is not { } stored) return;
        storageList.Clear();
        storageList.AddRange(stored.List.Select(one => new SceneSubsidyStorageData(new RewardData(one.Reward), one.Param)));
    }

    /// <summary>From a reply; what it does not name stays.</summary>
    public void SetupStatus(JsonNode? json, bool invokeRefreshEvent)
    {
        _adEnable = json.GetInt("ad", _adEnable ? 1 : 0) == 1;
        _shareEnable = json.GetInt("share", _shareEnable ? 1 : 0) == 1;
        HasTriggerTimes = json.GetInt("popCount", HasTriggerTimes);
        HasRewardTimes = json.GetInt("rewardCount", HasRewardTimes);
        if (json.GetJson("cfg") is JsonObject cfg)
        {
            Id = cfg.GetInt("id", Id);
            Type = cfg.GetString("name", Type);
            _extraParam = cfg.GetString("param", _extraParam);
            TriggerLimit = cfg.GetInt("popLimit", TriggerLimit);
            RewardLimit = cfg.GetInt("rewardLimit", RewardLimit);
            _adOrder = cfg.GetInt("adValue", _adOrder);
            _shareOrder = cfg.GetInt("shareValue", _shareOrder);
            SetupOrderList();
            if (cfg.HasKey("rewardList")) reward = new RewardData(cfg.GetJson("rewardList"));
        }

        // The server has granted the reward already, and it only has to be fetched.
        if (json.GetJson("extra") is JsonObject extra && extra.HasKey("reward"))
            CoroutineProxy.Start(SceneSubsidyMgr.Instance.GetReward(this, isShowLoading: false));
        if (invokeRefreshEvent) EventCenter.Invoke(EventNames.RefreshSceneSubsidyStatus);
    }

    public override string ToString() =>
        $"Type = {Type}, _adEnable = {_adEnable}, ShareEnable = {ShareEnable}, _triggerLimit = {TriggerLimit}, " +
        $"_hasTriggerTimes = {HasTriggerTimes}, _hasRewardTimes = {HasRewardTimes}";

    private void SetupOrderList()
    {
        _wayOrderList.Clear();
        if (_adOrder > 0) _wayOrderList.Add(new(SceneSubsidyWay.Advertising, _adOrder));
        if (_shareOrder > 0) _wayOrderList.Add(new(SceneSubsidyWay.Share, _shareOrder));
        if (_adOrder > 0 && _shareOrder > 0 && _shareOrder < _adOrder) _wayOrderList.Reverse();
    }
}
