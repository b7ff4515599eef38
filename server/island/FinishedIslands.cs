namespace Tidewarden.Server;

/// <summary>What a finished island brings besides its reward: something for sharing it, and after the last one a rank.</summary>
internal sealed class FinishedIslands : Feature, ILoginPart, IListener<IslandReached>, IListener<LevelBuilt>, IListener<BuildingRestored>
{
    /// <summary>The first that was the last: what is saved of its finishers has no number.</summary>
    private const int FirstLastIsland = 30;

    public void On(IslandReached news) => news.Player.State<ShareState>().Unshared = news.Player.Island.Id - 1;

    public void On(LevelBuilt news) => RewardLast(news.Player);

    public void On(BuildingRestored news) => RewardLast(news.Player);

    /// <summary>So that the client knows whether the last island's reward is still to come.</summary>
    public void AddToLogin(SignIn signIn, JsonObject reply) => reply["islandRank"] = RankOf(signIn.Player);

    /// <summary>The player has moved on by now: this is about the island that was left last.</summary>
    [Path("userplanet/shareReward")]
    public Reply ClaimShareReward(Player player)
    {
        var state = player.State<ShareState>();
        if (state.Unshared is not { } island || !Get<SocialCircles>().TryRedeemShare(player, "FindIsland"))
            return Refuse(ZALT_ERR.EHasReward);
        state.Unshared = null;
        return Ok(Rewards.Grant(player, Get<IslandTables>().ShareReward(island)).ToJson());
    }

    [Path("userplanet/showRank")]
    public Reply ShowRank(Player player) => Ok(new { rank = RankOf(player), leftDay = 0 });

    [Command("nearly-finish", "builds all of the island but for the last level of its last building, and gives the coins for that")]
    public void NearlyFinish(Player player)
    {
        var tables = Get<IslandTables>();
        int top = (int)tables.Row(player.Island.Id).BuildingLength, last = player.Island.Buildings.Count - 1;
        Get<Islands>().Place(player, player.Island.Id, [.. Enumerable.Repeat(top, last), top - 1]);
        player.SetAmount(Prop.Money, Math.Max(player.Money, tables.Price(player.Island, last)));
    }

    /// <summary>The last island's reward: any other comes with the way on.</summary>
    private void RewardLast(Player player)
    {
        if (RankOf(player) > 0 && player.Claims.TryOnce(Numbered("lastIsland", player.Island.Id)))
            Rewards.Push(player, Get<IslandTables>().PassReward(player.Island.Id));
    }

    /// <summary>Each island that comes behind the last one has finishers of its own.</summary>
    private static string Numbered(string name, int island) => island == FirstLastIsland ? name : $"{name}{island}";

    /// <summary>Enters a player who stands on the finished last island for the first time. 0 for one who never has.</summary>
    private int RankOf(Player player)
    {
        int last = Get<IslandTables>().LastIsland;
        if (player.Island.Id < last) return 0;
        List<int> order = Shared.Get<Finishers>(Numbered("all", last)).Uids;
        if (!order.Contains(player.Uid) && Get<Islands>().IsComplete(player)) order.Add(player.Uid);
        return order.IndexOf(player.Uid) + 1;
    }

    [Saved("islandShare")]
    private sealed class ShareState
    {
        public int? Unshared { get; set; }
    }

    [Saved("islandFinishers")]
    private sealed class Finishers
    {
        public List<int> Uids { get; set; } = [];
    }
}
