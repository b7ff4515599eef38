using Tidewarden.Server;

namespace Tidewarden.Bench;

/// <summary>What each feature of the server has given one player and taken, and when it was first used.</summary>
internal sealed class MonthLedger : IRequestWatcher
{
    /// <summary>What a player can win, beside coins, energy and gems.</summary>
    private static readonly string[] Props =
    [
        "heart", "petExp", "speaker", "tongjiling", "summon", "dungeongun", "miniShield", "snowBall", "magicBottle", "powPic", "repairCard",
        "skinStampBox", "skinStamp", "wishBall", "taskRefresh", "guardCardGod", "passBoostItem", "passMedal", "scratchCard", "razur", "redCoin", "star",
    ];

    private readonly SortedDictionary<string, Account> _accounts = new(StringComparer.Ordinal);
    private long[] _before = [], _last = [];

    public int Day { get; set; }

    /// <summary>Requests that come by themselves, as they do around a login, are no use of a feature.</summary>
    public bool IsPlaying { get; set; }

    public int Spins { get; private set; }

    /// <summary>The energy that each feature has given since this was last emptied.</summary>
    public SortedDictionary<string, long> EnergyGiven { get; } = new(StringComparer.Ordinal);

    public IReadOnlyDictionary<string, Account> Accounts => _accounts;

    public void Before(Player player)
    {
        _before = Count(player);
        if (_last is [_, var energy, ..] && _before[1] > energy) Note("elsewhere", _before[1] - energy);
    }

    public void After(Player player, Endpoint endpoint)
    {
        long[] after = _last = Count(player);
        long[] gains = [.. after.Zip(_before, (now, before) => now - before)];
        if (endpoint.Owner == typeof(Spins)) Spins++;
        if (gains[1] > 0) Note(endpoint.Owner.Name, gains[1]);
        if (!IsPlaying && gains.All(gain => gain == 0)) return;
        if (!_accounts.TryGetValue(endpoint.Owner.Name, out Account? account)) _accounts[endpoint.Owner.Name] = account = new Account(Day);
        account.Book(Day, gains);
    }

    private void Note(string source, long energy) => EnergyGiven[source] = EnergyGiven.GetValueOrDefault(source) + energy;

    private static long[] Count(Player player) =>
        [player.Money, player.Energy, player.Amount(Prop.Diamond), .. Props.Select(player.Amount)];

    internal sealed class Account(int firstDay)
    {
        public int FirstDay => firstDay;

        /// <summary>0 for never.</summary>
        public int FirstPaid { get; private set; }

        public int Requests { get; private set; }
        public long Coins { get; private set; }
        public long Energy { get; private set; }
        public long Gems { get; private set; }
        public long Things { get; private set; }

        public void Book(int day, long[] gains)
        {
            Requests++;
            if (FirstPaid == 0 && gains.Any(gain => gain > 0)) FirstPaid = day;
            Coins += gains[0];
            Energy += gains[1];
            Gems += gains[2];
            Things += gains.Skip(3).Count(gain => gain > 0);
        }
    }
}
