namespace Tidewarden.Client;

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
        AttackTargetData? candidate =
            drawn < weights.Revenge ? revengeTargetList.FirstOrDefault()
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
