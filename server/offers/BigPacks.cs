namespace Tidewarden.Server;

/// <summary>A chest in stages: one that has been bought often enough opens the next.</summary>
internal sealed class BigPacks : Feature, IActivity, IProductSource, IListener<Purchased>
{
    private const string Id = "bigPack";

    public IEnumerable<string> ActivityIds => [Id];

    private IReadOnlyList<Row> Rows => Tables.Rows<Row>("BigPack");

    // The client looks its stages up in the catalogue.
    public IEnumerable<Product> Listed(Player player) =>
        Get<ActivityCalendar>().Current(Id) is null ? [] : Rows.Select(row => ProductOf(player, row));

    public Product? Find(Player player, string pid) => Rows.FirstOrDefault(row => row.Pid == pid) is { } row ? ProductOf(player, row) : null;

    public ZALT_ERR? Refusal(Player player, Product product)
    {
        if (Get<ActivityCalendar>().RunFor(player, Id) is not { } run) return ZALT_ERR.EPaypackageNotOpen;
        int stage = StateOf(player, run).Stage;
        return stage < Rows.Count && Rows[stage].Pid == product.Pid ? null : ZALT_ERR.EPaypackageNoId;
    }

    [Path("watchGo/bigPack/info")]
    public Reply Describe(Player player)
    {
        if (Get<ActivityCalendar>().Current(Id) is not { } run) return Refuse(ZALT_ERR.EPaypackageNotOpen);
        Progress state = StateOf(player, run);
        return Ok(new BigPackDetailRsp
        {
            Current = state.Stage + 1, Finished = state.Stage == Rows.Count ? 1 : 0,
            Levels =
            {
                Rows.Select((row, index) => new BigPackLevel
                {
                    Total = row.Times,
                    Bought = index < state.Stage ? row.Times
                        : index == state.Stage ? state.Bought
                        : 0,
                    Pid = row.Pid,
                    ProductId = row.Pid,
                    LevelId = index + 1,
                }),
            },
        });
    }

    public void On(Purchased news)
    {
        if (Rows.All(row => row.Pid != news.Product.Pid) || Get<ActivityCalendar>().Current(Id) is not { } run) return;
        Progress state = StateOf(news.Player, run);
        if (state.Stage == Rows.Count || Rows[state.Stage].Pid != news.Product.Pid) return;
        state.Bought++;
        if (state.Bought < Rows[state.Stage].Times) return;
        state.Stage++;
        state.Bought = 0;
    }

    private static Progress StateOf(Player player, ActivityRun run) => player.State<Progress>(run.Number);

    private Product ProductOf(Player player, Row row) =>
        Get<Shop>().ProductOf(player, row.Pid, row.BuyType, row.Price, row.Goods, row.Amounts);

    private sealed record Row(string Pid, int BuyType, long Price, string[] Goods, long[] Amounts, int Times);

    [Saved("bigPack")]
    private sealed class Progress : RunState
    {
        public int Stage { get; set; }
        public int Bought { get; set; }
    }
}
