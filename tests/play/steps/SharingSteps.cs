using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>Shares that no feature on the screen offers.</summary>
public static class SharingSteps
{
    [Step("offer-share", "opens the share window, as the offer after a raid does")]
    public static void OfferShare(PlaySession play) =>
        SocialShareMgr.Instance.Show(new SceneSubsidyData("steal", new RewardData(PropertyNames.Money, 50_000)), null, isAuto: true);

    [Step("open-invite", "opens the invite window, as the invitation row of a friend list does")]
    public static void OpenInvite(PlaySession play) => InviteMgr.Instance.OpenInvitePanel(ShareType.FriendInvite);

    [Step("expect-sent", "all that the social platform has carried for the player, as its command social-sent tells it")]
    public static PlaySession ExpectSent(this PlaySession play, string rest) =>
        play.Until(() => play.Server.Control.Run("social-sent") == rest, () => $"it has carried {play.Server.Control.Run("social-sent")}");
}
