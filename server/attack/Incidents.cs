namespace Tidewarden.Server;

/// <summary>
/// What an attack, a raid or a wanted order does to its victim, who is told at once if online. The doer's gain is not settled here.
/// </summary>
internal sealed class Incidents : Feature
{
    private const int ByShield = 1;

    /// <summary>A shield takes the shot; else the building loses a level, and one that was damaged or had only one is destroyed.</summary>
    /// <param name="slot">Of a building that stands, from 0.</param>
    /// <returns>"defense", "damage" or "destroy".</returns>
    public string Attack(Player attacker, Player victim, int slot, bool isRevenge = false)
    {
        IslandBuilding building = victim.Island.Buildings[slot];
        string result = victim.Island.Shields > 0 ? "defense" : building.IsDamaged || building.Level == 1 ? "destroy" : "damage";
        if (result == "defense")
        {
            victim.Island.Shields--;
        }
        else
        {
            int lost = result == "destroy" ? building.Level : 1;
            building.Level -= lost;
            building.Hp = result == "destroy" ? IslandBuilding.Destroyed : IslandBuilding.Damaged;
            victim.TrySpend(Prop.Star, Math.Min(lost, victim.Stars));
        }

        Tell(victim, attacker, new
        {
            msgType = "UserAttack", result, id = slot + 1, dfType = result == "defense" ? ByShield : 0, attackSrc = isRevenge ? 1 : 0,
            shield = victim.Island.Shields, planet = Islands.Describe(victim),
        });
        Raise(new Harmed(victim, attacker, IsRaid: false));
        return result;
    }

    /// <returns>The coins taken: as many as were asked for, or all that the victim had.</returns>
    public long Raid(Player raider, Player victim, long coins)
    {
        long totalMoney = victim.Money, stealMoney = Math.Min(coins, totalMoney);
        victim.TrySpend(Prop.Money, stealMoney);
        Tell(victim, raider, new { msgType = "UserSteal", totalMoney, stealMoney });
        Raise(new Harmed(victim, raider, IsRaid: true));
        return stealMoney;
    }

    public void Want(Player accuser, Player victim) => Tell(victim, accuser, new { msgType = "BeenWanted" });

    private void Tell(Player victim, Player doer, object news) => Pushes.Send(victim.Uid,
        doer.Card().Profile(Clock.Now).With(new { friSrc = Get<Friendships>().Are(victim, doer) ? 1 : 0, canTongji = 1 }).With(news));
}
