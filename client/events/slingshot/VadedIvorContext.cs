namespace Tidewarden.Client;

/// <summary>The slingshot event.</summary>
public sealed class VadedIvorContext : PlainSingleton<VadedIvorContext>
{
    public VadedIvorData Data { get; } = new();

    /// <summary>Takes the new counts of the charms from a friend's gift.</summary>
    public void OnReceiveProp(JsonNode? push)
    {
        if (push.HasKey("lock")) Data.friendSendProps = Array.ConvertAll(push.GetArray("lock"), JsonUtils.ToInt);
        if (!push.HasKey("pic")) return;
        Data.selfProps = Array.ConvertAll(push.GetArray("pic"), JsonUtils.ToInt);
        EventCenter.Invoke(EventNames.VadedIvorUpdateProp);
    }

    /// <summary>Somebody has shot at a wind chime. That shows only in the event's scene, and there is none yet.</summary>
    [Push("slingshot", Type = "steal")]
    private static void OnFriendShot()
    {
    }

    [Push("slingshot", Type = "canshot")]
    private static void OnWindbellRefresh() => Instance.Data.canShot = true;

    [OnLogin(LoginStep.Slingshot)]
    private static void ForgetLastPlayer() => Reset();
}

/// <summary>The player's state in the slingshot event.</summary>
public sealed class VadedIvorData
{
    /// <summary>Keys of <see cref="redPointMarkDic"/>.</summary>
    public const int GiftRedPoint = 2, ExchangeRedPoint = 4;

    public readonly Dictionary<int, bool> redPointMarkDic = [];

    /// <summary>The charms that the player owns, and those of them that friends sent, by id less 1.</summary>
    public int[] selfProps = [], friendSendProps = [];

    /// <summary>The player has looked at the panel since its last news.</summary>
    public bool isOpenMsgPanel = true, isOpenExchangePanel = true;

    /// <summary>The wind chimes can be shot at again.</summary>
    public bool canShot;

    /// <summary>How many gifts can be had for charms in a day.</summary>
    public int MaxExchangeGiftCount { get; private set; }

    public void SetExchangeLimit(int limit) => MaxExchangeGiftCount = limit;

    /// <summary>The first play is still being shown. There is none to show yet.</summary>
    public bool NeedGuidePlay => false;
}
