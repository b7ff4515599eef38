namespace Tidewarden.Client;

/// <summary>What the client knows of unions.</summary>
public sealed class UnionData : PlainSingleton<UnionData>
{
    /// <summary>The player's own. Nobody can join one yet.</summary>
    public UnionInfoData MyData { get; } = new(UnionId: 0);
}

/// <summary>One union; the id 0 stands for none.</summary>
public sealed record UnionInfoData(
    int UnionId, string Name = "", int Flag = 0, int TotalStars = 0, int Contribution = 0, int Level = 0, int ApproveType = 0, int MemberCount = 0);
