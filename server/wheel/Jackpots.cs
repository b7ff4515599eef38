namespace Tidewarden.Server;

/// <summary>The jackpot sector. Each player's has a face of its own: a hit pays that times the bet, and then another is drawn.</summary>
internal sealed class Jackpots : Feature, IWheelSector, IWheelPart
{
    public const string Kind = "destiny";

    private const string Card = "scratchCard";

    public string SectorType => Kind;

    /// <summary>Also before the wheel has the sector: the client is not told again when it gets it.</summary>
    public void AddToWheel(Player player, JsonObject wheel) => wheel[Kind] = FaceOf(player).ToJson();

    public bool Pay(Spin spin)
    {
        Face face = FaceOf(spin.Player);
        spin.Data.With(face.Type == Card
            ? Get<ScratchCards>().Play(spin.Player, spin.Multiple)
            : Rewards.Grant(spin.Player, new Prize(face.Type, face.Value * spin.Multiple)).ToJson());
        spin.Player.State<JackpotState>().Face = null;
        spin.Data.With(new { subRewardType = face.Type, rewardVal = face.Value, destiny = FaceOf(spin.Player).ToJson() });
        return true;
    }

    [Command("jackpot", "the jackpot's face, which the client learns at its next login: money or tili, and the amount; or scratchCard 1")]
    public static void SetFace(Player player, string type, int value)
    {
        if (type is not (Prop.Money or Prop.Energy or Card) || value <= 0)
            throw new ControlException($"There is no jackpot of {value} {type}.");
        player.State<JackpotState>().Face = new Face(type, value);
    }

    /// <summary>It stays until it is hit, a card also after its event: the player has it before their eyes.</summary>
    private Face FaceOf(Player player) => player.State<JackpotState>().Face ??= Draw(player);

    private Face Draw(Player player)
    {
        // Made-up people win coins alone: they spin at a bet of 1, and all hear of it. Eight energy would be no news.
        bool hasCards = !player.IsMadeUp && Get<ScratchCards>().IsOnFor(player);
        bool CanShow(Row row) => row.Type == Prop.Money || !player.IsMadeUp && (row.Type != Card || hasCards);
        Row row = Dice.Pick(Tables.Rows<Row>("Jackpots"), row => CanShow(row) ? row.Weight : 0);
        if (row.Type != Prop.Money) return new Face(row.Type, row.Amount);

        long worth = Tables.Get<ZhuanPanShowConfigAry>(ConfigKeys.WheelConfig).Ary
            .Where(level => level.PlanetId >= Spins.LevelOf(player))
            .SelectMany(level => level.Rand)
            .First(sector => sector.Key == Kind)
            .Value;
        return new Face(Prop.Money, TwoDigits(worth * row.Amount / 100));
    }

    /// <summary>Rounded, so that the sector's short text is the whole truth.</summary>
    private static long TwoDigits(long coins) => coins < 100 ? coins : TwoDigits((coins + 5) / 10) * 10;

    private sealed record Row(string Type, long Amount, int Weight);

    private sealed record Face(string Type, long Value)
    {
        public JsonObject ToJson() => new() { ["type"] = Type, ["value"] = Value };
    }

    [Saved("jackpot")]
    private sealed class JackpotState
    {
        public Face? Face { get; set; }
    }
}
