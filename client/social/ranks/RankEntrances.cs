namespace Tidewarden.Client;

/// <summary>The leaderboard's entry of the menu.</summary>
public sealed class MenuRankData() : MenuFunctionData(FunctionType.Rank, ReportEntranceClickModuleID.rankingList)
{
    public override IEnumerator OnClick() => JumpInfoHelper.Jump(JumpType.RankList);
}

/// <summary>The leaderboard as an activity.</summary>
[ActivityRecord(ActivityName.RankList)]
public sealed class ActDataRankList : ActivityData
{
    public ActDataRankList(JsonNode? json) : base(json) =>
        (ReportModuleID, ClickModuleID) = (ReportSecondaryModuleID.rankingList, ReportEntranceClickModuleID.rankingList);

    public override bool IsShowAble() => !Global.IsAppVerify;
}
