using Tidewarden.Client;

namespace Tidewarden.Play;

public static class CardSteps
{
    [Step("expect-cards", "the album, the wild cards and the stars are those that the server has")]
    public static PlaySession ExpectCards(this PlaySession play, double limit = PlaySession.DefaultLimit)
    {
        return play.Until(() => Shown() == Kept(), () => $"the client has {Shown()}, the server {Kept()}", limit);

        static string Shown() => Tell(Album().Select(card => $"{card.Id}:{card.TotalNum}:{card.ReceiveNum}"),
            $"{GuardCardMgr.Instance.UniversalCardNum}", $"{Global.userData.Star.Value}");

        string Kept() => Tell(play.Server.Control.Run("cards").Split(' ', StringSplitOptions.RemoveEmptyEntries),
            play.Server.Control.Run("get guardCardGod"), play.Server.Control.Run("get star"));

        static IEnumerable<GuardCardCardData> Album() =>
            GuardCardMgr.Instance.cardGroupDataDict.Values.SelectMany(group => group.cardList).Where(card => card.TotalNum > 0);

        static string Tell(IEnumerable<string> cards, string wild, string stars) =>
            $"{string.Join(' ', cards.Order(StringComparer.Ordinal))}, {wild} wild, {stars} stars";
    }
}
