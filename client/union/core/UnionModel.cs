namespace Tidewarden.Client;

/// <summary>What stands behind the unions' windows, new at each login.</summary>
public sealed class UnionModel
{
    private readonly UnionRank _unionRank = new();
    private readonly UnionRewardRank _unionRewardRank = new();
    private readonly UnionApply _unionApply = new();
    private readonly UnionPastRankInfo _unionPastRank = new();
    private readonly UnionInformation _selfInformation = new();
    private readonly UnionCreateModfiy _unionCreate = new();
    private readonly UnionSign _unionSign = new();
    private readonly UnionRecruit _unionRecruit = new();
    private readonly UnionLevelUp _unionLevelUp = new();
    private readonly UnionStore _unionStore = new();

    public UnionInformation GetUnionInfomation() => _selfInformation;

    public UnionApply GetUnionApply() => _unionApply;

    public UnionPastRankInfo GetUnionPastRank() => _unionPastRank;

    public UnionRank GetUnionRank() => _unionRank;

    public UnionRewardRank GetUnionRewardRank() => _unionRewardRank;

    public UnionCreateModfiy GetUnionCreateModfiy() => _unionCreate;

    public UnionSign GetUnionSign() => _unionSign;

    public UnionRecruit GetUnionRecruit() => _unionRecruit;

    public UnionLevelUp GetUnionLevelUp() => _unionLevelUp;

    public UnionStore GetUnionStore() => _unionStore;
}
