namespace Tidewarden.Server;

internal sealed class EnergySector : Feature, IWheelSector
{
    public string SectorType => "tili";

    public bool Pay(Spin spin)
    {
        Rewards.Add(spin.Player, Prop.Energy, spin.Value * spin.Multiple);
        return true;
    }
}

/// <summary>A shield for each energy bet. Those that the island has no room for give their energy back.</summary>
internal sealed class ShieldSector : Feature, IWheelSector
{
    public string SectorType => "shield";

    public bool Pay(Spin spin)
    {
        PlayerIsland island = spin.Player.Island;
        int room = Math.Max(0, (int)Get<IslandTables>().Row(island.Id).Shield.Max - island.Shields);
        int shields = Math.Min(room, spin.Multiple);
        spin.Data["preShield"] = island.Shields;
        island.Shields += shields;
        Rewards.Add(spin.Player, Prop.Energy, spin.Multiple - shields);
        return true;
    }
}
