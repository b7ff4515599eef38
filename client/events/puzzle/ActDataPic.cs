namespace Tidewarden.Client;

/// <summary>The puzzle's entry in the list of activities. With it comes the player's puzzle.</summary>
[ActivityRecord(ActivityName.Pic)]
public sealed class ActDataPic : ActivityData
{
    public ActDataPic(JsonNode? json) : base(json)
    {
        ReportModuleID = ReportSecondaryModuleID.pic;
        ClickModuleID = ReportEntranceClickModuleID.pic;
        UIPuzzle.Data?.Forget();
        UIPuzzle.Data = new PuzzleData();
    }

    public override void OnInitData()
    {
        PuzzleMgr.Instance.RegisterUniversalPieces();
        CoroutineProxy.Start(UIPuzzle.Data!.AskAnew());
    }

    public override bool IsShowNotice() => UIPuzzle.Data?.IsRedPoint == true;
}
