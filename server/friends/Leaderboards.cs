namespace Tidewarden.Server;

/// <summary>The players with the most stars: in the world and in the asker's country. All of their friends have a place on a third board.</summary>
internal sealed class Leaderboards : Feature
{
    [Path("rank/get/")]
    public Reply Board(Player player, Form form)
    {
        string type = form.Text("type");
        Func<PlayerCard, bool>? belongs = type switch
        {
            "global" => _ => true,
            "local" => card => card.Country == player.Country,
            "friend" => card => card.Uid == player.Uid || Get<Friendships>().Are(player, card.Uid),
            _ => null,
        };
        if (belongs is null) return Refuse(ZALT_ERR.ERankType);

        // Among equals the client puts its own player first.
        IEnumerable<PlayerCard> byStars =
            Players.Cards.Where(belongs).OrderByDescending(card => card.Stars).ThenBy(card => card.Uid != player.Uid).ThenBy(card => card.Uid);
        List<PlayerCard> ranked = [.. byStars];
        return Ok(new RankRsp
        {
            Self = ranked.FindIndex(card => card.Uid == player.Uid) + 1,
            List =
            {
                ranked.Take(type == "friend" ? ranked.Count : Get<FriendRules>().BoardLength)
                    .Select((card, place) => new RankItem { Rank = place + 1, BasicInfo = card.BasicInfo(Clock.Now) }),
            },
        });
    }
}
