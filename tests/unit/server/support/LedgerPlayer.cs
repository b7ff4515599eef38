using System.Text.Json.Nodes;
using pb;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

/// <summary>
/// Spins and buys while the server is killed under it, and keeps its own books from the published tables and the jackpot's announced
/// face alone. Like the game, it repeats a lost request unchanged. Every reply must agree with the books, or it throws.
/// </summary>
public sealed class LedgerPlayer : IDisposable
{
    private readonly ServerProcess _server;
    private readonly ScriptedClient _client;
    private readonly ServerKiller _killer;
    private readonly PlanetConfigAry _islands;
    private readonly ZhuanPanShowConfigAry _wheels;
    private readonly GoPlanetRewardConfigAry _rewards;
    private readonly PlanetDiscountConfigAry _sales;
    private readonly GuardCardNewConfigAry _cards;
    private readonly HashSet<int> _ownedCards = [];
    private readonly int[] _levels = new int[5];
    private int _island = 1;
    private long _stars;
    private long _money;
    private long _energy;
    private JsonNode _jackpot;

    public LedgerPlayer(ServerProcess server, bool encrypt, int seed)
    {
        _server = server;
        _killer = new ServerKiller(server, seed);
        _client = new ScriptedClient(server.Address, encrypt);
        JsonObject login = _client.SignInAsGuest();
        _money = (long)login["money"]!;
        _jackpot = login["zhuanpan"]!["destiny"]!;
        _islands = _client.Table<PlanetConfigAry>(ConfigKeys.IslandConfig);
        _wheels = _client.Table<ZhuanPanShowConfigAry>(ConfigKeys.WheelConfig);
        _rewards = _client.Table<GoPlanetRewardConfigAry>(ConfigKeys.PassIslandRewardCfg);
        _sales = _client.Table<PlanetDiscountConfigAry>(ConfigKeys.PlanetDiscountConfig);
        _cards = _client.Table<GuardCardNewConfigAry>(ConfigKeys.GuardCardConfig);

        // Far above the cap, so that none comes back by itself.
        _energy = 5000;
        server.Control($"set tili {_energy}");
    }

    public int Kills => _killer.Kills;

    public int Purchases { get; private set; }

    /// <inheritdoc cref="ServerKiller.KilledAfterCommit"/>
    public int KilledAfterCommit => _killer.KilledAfterCommit;

    public bool KillIsComing => _killer.IsComing;

    private int CheapestSlot => Enumerable.Range(0, 5).Where(slot => _levels[slot] < 5).MinBy(slot => Price(slot, 0));

    /// <inheritdoc cref="ServerKiller.KillWithin"/>
    public void KillWithin(TimeSpan time) => _killer.KillWithin(time);

    public void Spin()
    {
        JsonNode data = Ask("zhuanpan/play/", new Form { ["type"] = 0, ["multiple"] = 1 })["data"]!;
        long value = _wheels.Ary.Single(row => row.PlanetId == _island).Rand[(int)data["rewardId"]! - 1].Value;
        _energy--;
        switch ((string)data["rewardType"]!)
        {
            case "money": _money += value; break;
            case "tili": _energy += value; break;
            case "shield" when (int)data["shield"]! == (int)data["preShield"]!: _energy++; break;
            case "destiny":
                if ((string)_jackpot["type"]! == "money") _money += (long)_jackpot["value"]!;
                else _energy += (long)_jackpot["value"]!;
                _jackpot = data["destiny"]!;
                break;
        }

        Agree("coins after a spin", _money, data["money"]);
        Agree("energy after a spin", _energy, data["tili"]);
    }

    /// <summary>Buys the cheapest level if the coins suffice; never on the last island, which leads nowhere.</summary>
    public bool TryBuy()
    {
        int slot = CheapestSlot;
        if (_island == _islands.Ary.Count || _money < Price(slot, 0)) return false;
        JsonObject reply = Ask("userplanet/buy/", new Form { ["id"] = slot + 1, ["index"] = _levels[slot] + 1 });
        _money -= Price(slot, SaleAt((double)reply["_t"]!));
        _levels[slot]++;
        _stars++;
        Purchases++;
        Agree("coins after a purchase", _money, reply["money"]);
        Agree("stars after a purchase", _stars, reply["star"]);
        if (_levels.Any(level => level < 5)) return true;

        foreach (GoPlanetRewardItem item in _rewards.Ary.Single(row => row.PlanetId == _island).Reward)
        {
            if (item.Index == "money") _money += item.Value;
            if (item.Index == "tili") _energy += item.Value;
        }

        foreach (JsonNode? entry in reply["next"]!["data"]!["reward"]!.AsArray()) CountCards(entry!);
        _island++;
        Array.Clear(_levels);
        Agree("coins on the new island", _money, reply["next"]!["data"]!["money"]);
        return true;
    }

    /// <summary>From island 10 on, or when coins run low, goes back to the first island with a fortune. Call it while no kill is coming.</summary>
    public void KeepBuyingPossible()
    {
        if (_island < 10 && _money > 10_000_000_000) return;
        Audit();
        _server.Control($"as {_client.Uid} island 1");
        _money = 100_000_000_000;
        _server.Control($"as {_client.Uid} set money {_money}");
        _energy = 5000;
        _server.Control($"as {_client.Uid} set tili {_energy}");
        _island = 1;
        _stars = 0;
        Array.Clear(_levels);
    }

    /// <summary>Compares the books with all that the server holds.</summary>
    public void Audit()
    {
        JsonObject state = Ask("game/update/", []);
        Agree("coins", _money, state["money"]);
        Agree("energy", _energy, state["zhuanpan"]!["tili"]);
        Agree("island", _island, state["planet"]!["cur_planet"]);
        Agree("stars", _stars, state["planet"]!["star"]);
        for (int slot = 0; slot < 5; slot++) Agree("level", _levels[slot], state["planet"]!["building"]![slot]!["lv"]);
    }

    public void Dispose()
    {
        _killer.Dispose();
        _client.Dispose();
    }

    /// <summary>The first copy of a card brings its stars.</summary>
    private void CountCards(JsonNode entry)
    {
        int card = (int?)entry["param"] ?? 0;
        if ((string)entry["type"]! == "guardCard" && _ownedCards.Add(card))
            _stars += _cards.Ary.Single(group => group.GroupId == card / 100).Card[card % 100].Star;
        foreach (JsonNode? inner in entry["innerReward"]?.AsArray() ?? []) CountCards(inner!);
    }

    private static void Agree(string what, long books, JsonNode? server)
    {
        if (books != (long)server!)
            throw new InvalidOperationException($"The ledger has {books} for {what}, the server {server}.");
    }

    private long Price(int slot, long discount) =>
        _islands.Ary.Single(row => row.PlanetId == _island).Price[slot].BuildingPrice[_levels[slot]] * (100 - discount) / 100 / 100 * 100;

    private long SaleAt(double stamp)
    {
        string now = DateTime.UnixEpoch.AddSeconds(stamp).ToString("yyyyMMdd HH:mm:ss", System.Globalization.CultureInfo.InvariantCulture);
        bool Runs(PlanetDiscountConfig sale) =>
            string.CompareOrdinal(sale.StartTime, now) <= 0 && string.CompareOrdinal(now, sale.EndTime) <= 0;
        bool Covers(string range) => int.Parse(range.Split('-')[0]) <= _island && _island <= int.Parse(range.Split('-')[^1]);
        return (long)(_sales.Ary.FirstOrDefault(sale => Runs(sale) && sale.PlanetIds.Split(',').Any(Covers))?.Discount ?? 0);
    }

    private JsonObject Ask(string path, Form form)
    {
        JsonObject reply = _killer.Ask(_client, path, form);
        Agree($"the code of {path}", 0, reply["ret"]);
        return reply;
    }
}
