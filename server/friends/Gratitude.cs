namespace Tidewarden.Server;

/// <summary>Raised when a player has done something for a friend in an event.</summary>
/// <param name="What">monster, chime or gift.</param>
internal sealed record FriendAided(Player Helper, Player Friend, string What);

/// <summary>Made-up friends write a line of thanks, once a day for each kind of help.</summary>
internal sealed class Gratitude : Feature, IListener<FriendAided>, IListener<Traded>
{
    private const int SoonestWord = 15, LatestWord = 50;

    public void On(FriendAided news)
    {
        if (news.Helper.IsMadeUp || !news.Friend.IsMadeUp || Get<PeopleLife>().IsStill) return;
        if (!news.Helper.Claims.TryToday($"thanked:{news.What}:{news.Friend.Uid}", Clock)) return;
        long time = Math.Max(Clock.Now + Dice.Between(SoonestWord, LatestWord), news.Friend.AwayUntil);
        Deeds.At(time, new WordOfThanks(news.Friend.Uid, news.Helper.Uid, news.What));
    }

    /// <summary>A gift counts as help too: with the friend's fruit order, picture or set of charms.</summary>
    public void On(Traded news)
    {
        if (news.Trade.IsGift) On(new FriendAided(Players.Get(news.Trade.From), Players.Get(news.Trade.To), "gift"));
    }

    [Due]
    public void Do(WordOfThanks deed)
    {
        Player friend = Players.Get(deed.From);
        Player helper = Players.Get(deed.To);
        if (!Get<Friendships>().Are(friend, helper)) return;
        Get<Presence>().Visit(friend);
        Get<Chat>().Whisper(friend, helper, TextFor(helper, $"Server.Thanks.{deed.What}"));
    }

    [Saved("wordOfThanks")]
    internal sealed record WordOfThanks(int From, int To, string What);
}
