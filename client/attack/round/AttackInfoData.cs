namespace Tidewarden.Client;

/// <summary>Whom a spin offers for an attack or a help.</summary>
public class InteractInfoDataBase
{
    public JsonNode? originalJson;

    /// <summary>Both null when the spin named nobody.</summary>
    public IslandData? randomIslandData;
    public AttackTargetData? randomTargetData;

    public AttackTargetWeightConfig attackTargetWeightConfig = new();
    public List<AttackTargetData> friendList = [], secondDegreeFriendList = [];
    public int multiple;

    public InteractInfoDataBase(JsonNode? data)
    {
        if (!HasTarget(data)) return;
        originalJson = data.GetJson("fireTarget");
        randomIslandData = new IslandData(originalJson);
        randomTargetData = new AttackTargetData();
        randomTargetData.Parse(originalJson);
        SetRandomTargetType();
        attackTargetWeightConfig.Parse(originalJson.GetJson("fireTargetCfg"));
        friendList = ReadList(originalJson, "friend", AttackTargetType.Friend);
        secondDegreeFriendList = ReadList(originalJson, "tofriends", AttackTargetType.SecondDegreeFriend);
    }

    public static bool HasTarget(JsonNode? data) => data.GetJson("fireTarget") is JsonObject { Count: > 0 };

    public void RefreshFriendData()
    {
        friendList.ForEach(friend => friend.SetupFriendData());

        // The random target is what every refusal falls back on, so it must not stay a friend who no longer is one.
        SetRandomTargetType();
    }

    protected static List<AttackTargetData> ReadList(JsonNode? json, string key, AttackTargetType type) =>
    [
        .. json.GetArray(key).Select(entry =>
        {
            var target = new AttackTargetData { type = type };
            if (type == AttackTargetType.Friend) target.ParseForFriend(entry);
            else if (type == AttackTargetType.SecondDegreeFriend) target.ParseSecondDegreeFriend(entry);
            else target.Parse(entry);
            return target;
        }).Order(new AttackTargetDataComparer()),
    ];

    private void SetRandomTargetType()
    {
        if (randomTargetData is not { } target) return;
        target.SetType(FriendMgr.Instance.HasFriendExceptUnion(target.Uid) ? AttackTargetType.Friend : AttackTargetType.Random);
        randomIslandData?.attackTargetType = target.type;
    }
}

/// <summary>The targets of an attack.</summary>
public sealed class AttackInfoData : InteractInfoDataBase
{
    public List<AttackTargetData> wantedTargetList, revengeTargetList;

    /// <summary>What a shot at a wanted player pays on top.</summary>
    public RewardData attackWantedExtraMoney;

    public AttackInfoData(JsonNode? data) : base(data)
    {
        JsonNode? revenge = originalJson.GetJson("revenge");
        wantedTargetList = ReadList(revenge, "tongji", AttackTargetType.Wanted);
        revengeTargetList = ReadList(revenge, "list", AttackTargetType.Revenge);
        attackWantedExtraMoney = new RewardData(revenge.GetJson("tongji_reward"));
    }

    public void RemoveTargetFromWantedList(int uid)
    {
        if (wantedTargetList.Find(target => target.Uid == uid) is { } served) wantedTargetList.Remove(served);
    }

    /// <summary>Whom the round opens on in place of the random target; null for nobody.</summary>
    /// <param name="lot">From 0 to 1.</param>
    internal AttackTargetData? ChooseFirstTarget(float lot)
    {
        AttackTargetWeightConfig weights = attackTargetWeightConfig;
        if (!weights.IsActive || weights.GetTotal == 0) return null;
        float drawn = lot * weights.GetTotal;
        AttackTargetData? candidate = drawn < weights.Revenge ? revengeTargetList.FirstOrDefault()
            : drawn < weights.Revenge + weights.Friend && friendList.Count > 0 ? Chance.Results.Pick(friendList)
            : null;
        return candidate is { isShowEmpty: false } ? candidate : null;
    }
}

/// <summary>How often a round opens on somebody to take revenge on, on a friend, and on the random target.</summary>
public sealed class AttackTargetWeightConfig
{
    private int _openIslandId;

    public int Revenge { get; private set; }

    public int Friend { get; private set; }

    public int Stranger { get; private set; }

    public bool IsActive => Global.islandData.islandId >= _openIslandId;

    public int GetTotal => Revenge + Friend + Stranger;

    public void Parse(JsonNode? cfg)
    {
        Revenge = cfg.GetInt("revenge");
        Friend = cfg.GetInt("friend");
        Stranger = cfg.GetInt("stranger");
        _openIslandId = cfg.GetInt("planetId");
    }
}
