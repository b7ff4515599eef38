using Tidewarden.Client;

namespace Tidewarden.Play;

public static class EventSteps
{
    [Step("expect-stock", "the client counts the same as the server of a traded prop (piece, fruit), in all and from friends")]
    public static PlaySession ExpectStock(this PlaySession play, string key)
    {
        TradeModule module = TradeModule.Of(key) ?? throw new PlayFailure($"nobody trades \"{key}\"");
        string server = play.Server.Control.Run("stock " + key), crystals = play.Server.Control.Run("get powPic");
        play.Until(() => Known() == server, () => $"the client has {Known()}, the server {server}");
        return play.Until(() => $"{Global.userData.PowPic.Value}" == crystals, () => $"the client has {Global.userData.PowPic.Value} crystals, not {crystals}");

        string Known() => $"{All(module.GetOwned)} / {All(module.GetFromFriends)}";
        string All(Func<int, int> count) => string.Join(' ', Enumerable.Range(1, module.KindCount).Select(count));
    }

    [Step("expect-tokens", "the toy bank's balance is so many tokens, on the client and on the server")]
    public static PlaySession ExpectTokens(this PlaySession play, int tokens) => play.Until(
        () => EarningOnlineMgr.Instance.THBNum == tokens && play.Server.Control.Run("get redCoin") == $"{tokens}",
        () => $"the client has {EarningOnlineMgr.Instance.THBNum} tokens, and the server {play.Server.Control.Run("get redCoin")}");
}
