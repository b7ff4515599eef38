namespace Tidewarden.Client;

/// <summary>The player's union.</summary>
public sealed class UnionManager : PlainSingleton<UnionManager>
{
    private readonly UnionModel _model = new();

    public bool IsHaveUnion => UnionData.Instance.MyData.UnionId != 0;

    public bool IsUnLock => FucUnlockMgr.Instance.IsActOpen("family");

    public bool IsJoinUnion => IsHaveUnion;

    /// <summary>The player's position; 0 without a union.</summary>
    public int MyPosition => 0;

    /// <summary>The union's chat has lines that the player has not seen.</summary>
    public bool HasChatNotice { get; set; }

    public bool IsSeasonRankOn => _model.GetUnionRank().SeasonExpireTime >= 0;

    /// <summary>A season has ended, and its reward waits.</summary>
    public bool HasSeasonRankReward { get; private set; }

    /// <summary>Somebody has asked to join.</summary>
    public bool HasApplyMessage { get; private set; }

    /// <summary>The dinner's reward waits.</summary>
    public bool CanReward { get; private set; }

    public bool IsUnionPanel => UIManager.Instance.IsWinOpened(WinID.UnionMainPanel);

    public UnionModel GetUnionModel() => _model;

    public void JoinUnionChatRoom()
    {
        if (IsHaveUnion) MyChatMgr.Instance.JoinRoom(MyChatMgr.RoomType.Union, StringUtils.Format("{0}", UnionData.Instance.MyData.UnionId));
    }

    public void SetSeasonRankReward(bool waits) => HasSeasonRankReward = waits;

    /// <summary>A routine.</summary>
    public IEnumerator EnterUnion()
    {
        UIManager.Instance.CloseAllWinNotBottom();
        NavigationMgr.Instance.JumpToAssignedPage(NavigationPageIndex.Union);
        yield break;
    }

    [OnLogin(LoginStep.Union)]
    private static void ForgetLastPlayer() => Reset();

    [Push("family")]
    private static void WebSocketMessage(JsonObject push)
    {
        if (push.GetString("type") is not ("BegJoin" or "JoinEmpty")) return;
        Instance.HasApplyMessage = push.GetString("type") == "BegJoin";
        EventCenter.Invoke(EventNames.UnionRed);
    }

    [Push("fyDinner")]
    private static void UnionFoodOnMessage(JsonObject push)
    {
        Instance.CanReward = push.GetBool("canReward");
        EventCenter.Invoke(EventNames.UnionCanReward);
    }
}
