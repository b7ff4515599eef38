using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The share and invite windows without the way to them, and the bingo that invited friends fill.</summary>
public static class SharingSteps
{
    [Step("offer-share", "opens the share window, as a player does who has run out of speakers")]
    public static void OfferShare(PlaySession play)
    {
        SceneSubsidyMgr offers = SceneSubsidyMgr.Instance;
        offers.Show(offers.GetSceneData("worldChat"), SceneSubsidyWay.Share, isAuto: false, null, isFromStorage: false);
    }

    [Step("gather-balls", "on the bingo's window: takes what each friend has brought, and waits until the board is at rest")]
    public static PlaySession GatherBalls(this PlaySession play)
    {
        play.Expect("UI_BingoInviteMainPanel"); // what the first friend has brought may already stand in front of it
        for (int friends = BingoInviteMgr.Instance.Data.inviteFriIdList.Count; friends > 0; friends--) play.Claim();
        return play.Expect("Board/PrizeItem/Active")
            .Until(static () => BingoInviteMgr.Instance.AniPlayingCount < 1 && GameStateMgr.Instance.InputEnabled,
            static () => $"{BingoInviteMgr.Instance.AniPlayingCount} animations go on");
    }

    [Step("claim-bingo", "taps the first prize of the bingo's board that can be claimed, and takes it")]
    public static PlaySession ClaimBingo(this PlaySession play)
    {
        Vector2 place = NodeSearch.Find("Board/PrizeItem/Active")?.ScreenCenter ?? throw new PlayFailure("no prize can be claimed");
        return play.ClickAt(place.X, place.Y).Claim();
    }

    [Step("open-invite", "opens the invite window, as the invitation row of a friend list does")]
    public static void OpenInvite(PlaySession play) => InviteMgr.Instance.OpenInvitePanel(ShareType.FriendInvite);

    [Step("expect-sent", "all that the social platform has carried for the player, as its command social-sent tells it")]
    public static PlaySession ExpectSent(this PlaySession play, string rest) =>
        play.Until(() => play.Server.Control.Run("social-sent") == rest, () => $"it has carried {play.Server.Control.Run("social-sent")}");
}
