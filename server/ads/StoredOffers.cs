using System.Globalization;

namespace Tidewarden.Server;

/// <summary>
/// Consolations: the wheel's smallest sector, a poor raid or blocked shots in a row put a prize into the player's chest. Until midnight
/// the player can have it for watching a film.
/// </summary>
internal sealed class StoredOffers : Feature, IAdScene, IListener<Spun>, IListener<Raided>, IListener<Attacked>
{
    private const string PoorSpin = "zhuanpan3", PoorRaid = "steal", BlockedShot = "attack";

    public IEnumerable<string> AdScenes => [PoorSpin, PoorRaid, BlockedShot];

    public static bool IsStoredType(string scene) => scene is PoorSpin or PoorRaid or BlockedShot;

    public ZALT_ERR Pay(AdClaim claim)
    {
        List<StoredOffer> taken = Get<AdScenes>().DayOf(claim.Player, claim.Scene).Taken;
        if (taken.Count == 0) return ZALT_ERR.EVideoadRewardOutPop;
        claim.Prizes.Clear();
        claim.Prizes.AddRange(taken[0].Prizes);
        taken.RemoveAt(0);
        return ZALT_ERR.Init;
    }

    public void On(Spun news)
    {
        if (news.Type != Prop.Money || news.Player.IsMadeUp) return;
        IReadOnlyList<ZhuanPanShowItem> sectors = Get<Spins>().SectorsOf(news.Player);
        ZhuanPanShowItem hit = sectors[(int)news.Data["rewardId"]! - 1];
        if (hit.Key == Prop.Money && hit.Value == sectors.Where(sector => sector.Key == Prop.Money).Min(sector => sector.Value))
            StoreIf(news.Player, PoorSpin, hit.Value, mostEnergy => news.Player.Energy <= mostEnergy);
    }

    public void On(Raided news)
    {
        if (news.Dig.IsKing) StoreIf(news.Dig.Raider, PoorRaid, news.Dig.Coins, limit => news.Dig.Coins < limit);
    }

    /// <summary>Adds this shot to those blocked in a row: the attack itself counts it only after this event.</summary>
    public void On(Attacked news)
    {
        if (news.Shot.Outcome != ShotOutcome.Blocked) return;
        int before = news.Shot.Attacker.State<AttackOffer>().Blocked;
        StoreIf(news.Shot.Attacker, BlockedShot, news.Shot.Gain, fewest => before + 1 >= fewest);
    }

    [Command("store-prize", "puts a prize into the player's chest, as a poor spin (zhuanpan3), raid (steal) or shot (attack) would")]
    public void Store(Player player, string scene)
    {
        if (!IsStoredType(scene)) throw new ControlException($"\"{scene}\" puts nothing aside.");
        if (!StoreIf(player, scene, 0, _ => true)) throw new ControlException("The day has no room for it.");
    }

    private bool StoreIf(Player player, string scene, long coins, Func<int, bool> isPoor)
    {
        if (player.IsMadeUp || player.IsNovice) return false;
        var scenes = Get<AdScenes>();
        if (scenes.Find(player, scene) is not { } row || player.Island.Id < row.From || !scenes.HasRoom(player, row)) return false;
        if (!isPoor(int.Parse(scenes.ParamOf(player, row), CultureInfo.InvariantCulture))) return false;

        var offer = new StoredOffer(scenes.PrizesOf(player, row), coins.ToString(CultureInfo.InvariantCulture));
        scenes.DayOf(player, scene).Stored.Add(offer);
        var entry = new JsonObject { ["name"] = scene, ["reward"] = Prize.ToJson(offer.Prizes), ["param"] = offer.Param };
        Pushes.Send(player.Uid, new JsonObject { ["msgType"] = "adsTopic", ["data"] = new JsonObject { ["scenes"] = new JsonArray(entry) } });
        return true;
    }
}
