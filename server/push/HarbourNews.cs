namespace Tidewarden.Server;

/// <summary>What others achieve, for the horn bars of all who are online: a jackpot, a new island.</summary>
internal sealed class HarbourNews : Feature, IListener<Spun>, IListener<IslandReached>
{
    private const int WinBroadcast = 1001, IslandBroadcast = 1002;

    /// <summary>The bar also has the day's tips and the events' own news.</summary>
    private const int SecondsApart = 600;

    /// <summary>Everybody reaches the first few.</summary>
    private const int FirstIsland = 5;

    private long _toldAt;

    public void On(Spun news)
    {
        if (news.Type != Jackpots.Kind || news.Data["subRewardType"] is not { } type) return;
        Tell(WinBroadcast, news.Player, new()
        {
            ["item"] = Prize.ToJson([new Prize(type.GetValue<string>(), news.Data["rewardVal"]!.GetValue<long>() * news.Multiple)]),
        });
    }

    public void On(IslandReached news)
    {
        int island = news.Player.Island.Id;
        if (island >= FirstIsland)
            Tell(IslandBroadcast, news.Player, new() { ["language.island"] = $"IslandConf.IslandName.{island}" });
    }

    private void Tell(int id, Player player, JsonObject param)
    {
        if (Math.Abs(Clock.Now - _toldAt) < SecondsApart) return;
        _toldAt = Clock.Now;
        param["name"] = player.Name;
        Pushes.Broadcast(id, param, except: player.Uid);
    }
}
