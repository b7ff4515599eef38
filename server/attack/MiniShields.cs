namespace Tidewarden.Server;

/// <summary>A mini shield protects a building until a shot breaks it. On the next island it protects the building of the same number.</summary>
internal sealed class MiniShields : Feature, ILoginPart
{
    public const string Item = "miniShield";

    private AttackRules Rules => Get<AttackRules>();

    /// <summary>The numbers of the buildings that have one, from 1.</summary>
    public static SortedSet<int> Of(Player player) => player.State<MiniShieldState>().Buildings;

    public static bool TryBreak(Player player, int building) => Of(player).Remove(building);

    /// <summary>The block "miniProtect".</summary>
    public JsonObject Describe(Player player) => new JsonObject().With(new
    {
        miniShield = player.Amount(Item), mini_d_s = PlacedToday(player), daily_max = Rules.MiniShieldsADay, max_protect = Rules.MiniShieldsAtOnce,
        mini_p = Of(player),
    });

    public void AddToLogin(SignIn signIn, JsonObject reply) => reply["miniProtect"] = Describe(signIn.Player);

    [Path("userplanet/protect/")]
    public Reply Protect(Player player, Form form)
    {
        int building = form.Int("id"), placed = PlacedToday(player);
        if (player.Island.Buildings.ElementAtOrDefault(building - 1) is not { } site || !Incidents.Stands(site))
            return Refuse(ZALT_ERR.EParamVerify);
        if (Of(player).Contains(building)) return Refuse(ZALT_ERR.EUserIslandBuildProtect);
        if (Of(player).Count >= Rules.MiniShieldsAtOnce) return Refuse(ZALT_ERR.EUserIslandProtectMax);
        if (placed >= Rules.MiniShieldsADay) return Refuse(ZALT_ERR.EUserIslandProtectDailyMax);
        if (!player.TrySpend(Item, 1)) return Refuse(ZALT_ERR.EPropNotEnough);

        player.Claims.TryToday(Item, Clock, Rules.MiniShieldsADay);
        Of(player).Add(building);
        return Ok(Describe(player));
    }

    private int PlacedToday(Player player) => player.Claims.CountToday(Item, Clock);

    [Saved("miniShields")]
    private sealed class MiniShieldState
    {
        public SortedSet<int> Buildings { get; set; } = [];
    }
}
