namespace Tidewarden.Client;

/// <summary>A place for one invited friend, and what it pays once they have joined.</summary>
public sealed class InviteStepData
{
    private const int Taken = 2;

    /// <param name="position">From 1.</param>
    public InviteStepData(int position, JsonNode? json)
    {
        JsonNode? info = json.GetJson("info");
        step = position;
        uid = info.GetString("uid");
        hasGetReward = info.GetInt("status") == Taken;
        reward = new RewardData(json.GetJson("reward"));
        SetupFriendData();
    }

    public int step { get; }

    /// <summary>Empty while nobody has joined.</summary>
    public string uid { get; }

    public RewardData reward { get; }
    public FriendData? friendData { get; private set; }
    public bool hasGetReward { get; internal set; }

    public bool CanGetReward => !hasGetReward && friendData is not null;

    public void SetupFriendData()
    {
        if (int.TryParse(uid, out int friendUid)) friendData = FriendMgr.Instance.GetFriendByUid(friendUid);
    }
}
