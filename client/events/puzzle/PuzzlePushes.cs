namespace Tidewarden.Client;

public sealed class InformDataPuzzleTrade : FriendNotice
{
    public InformDataPuzzleTrade(JsonNode? push) : base(HandleType.PuzzlePieceTrade, push.GetInt("fuid"), push, isFriend: false)
    {
        object[] values = [PlaceholderName, push.GetInt("id"), push.GetInt("expId")];
        Content = (PushedTradeResult)push.GetInt("type") switch
        {
            PushedTradeResult.Asked => Language.GetText("LBSRV.TipsNew.puzzleTrade", values),
            PushedTradeResult.Accepted => Language.GetText("LBSRV.TipsNew.puzzleTradeAccept", values),
            PushedTradeResult.Cancelled => Language.GetText("LBSRV.TipsNew.puzzleTradeCancel", values),
            _ => "",
        };
    }
}

/// <summary>Pieces that friends send or swap.</summary>
internal static class PuzzlePushes
{
    private static PuzzleData Data => PuzzleMgr.Instance.Data;

    [Push("Action", Type = "pic")]
    private static void OnPieceSent(JsonObject push)
    {
        int id = push.GetInt("picId");
        Data.MarkRedPoint(PuzzleData.RedPointType.tradePiece, true);
        TakeFromFriend(id);
        TopTip.Show(Language.GetText("UI.Puzzle.WebSocketTopTip", id));
    }

    [Push("picChange")]
    private static IEnumerator PuzzleTrade(JsonObject push)
    {
        var result = (PushedTradeResult)push.GetInt("type");
        int offered = push.GetInt("id");
        if (result == PushedTradeResult.Cancelled) Data.AddPuzzle(offered, 1);
        if (result == PushedTradeResult.Accepted && Data.IsPiece(offered)) TakeFromFriend(push.GetInt("expId"));
        if (result is PushedTradeResult.Asked or PushedTradeResult.Accepted) Data.MarkRedPoint(PuzzleData.RedPointType.tradePiece, true);
        return UIInform.Show(new InformDataPuzzleTrade(push));
    }

    [PushedReward(PropertyNames.PowPic)]
    private static void OnPiecesCollected() => Data.MarkRedPoint(PuzzleData.RedPointType.getPiece, true);

    private static void TakeFromFriend(int id)
    {
        Data.FriendPuzzleChange(id, 1);
        Data.AddPuzzle(id, 1);
    }
}
