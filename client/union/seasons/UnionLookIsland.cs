namespace Tidewarden.Client;

/// <summary>From which window a visit to a member's island began.</summary>
public enum LookIslandType { None, UnionInfo, MemberInfo, UnionRank, Leaderboard, UnionTaskRank }

/// <summary>Visits to members' islands: they close the union's windows, and lead back to its page.</summary>
public sealed class UnionLookIsland
{
    /// <summary>The union whose information a row of a board has opened.</summary>
    public UnionInfoData RankLookIslandData { get; set; } = new();

    public void SetLookislandHide(LookIslandType type, UnionMemberData member) => UIManager.Instance.CloseAllWinNotBottom();

    public void LookIslandBack() => CoroutineProxy.Start(UnionManager.Instance.EnterUnion());
}
