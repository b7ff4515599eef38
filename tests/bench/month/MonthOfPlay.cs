using System.Diagnostics;
using System.Globalization;
using Tidewarden.Client;
using Tidewarden.Play;
using Tidewarden.Server;

namespace Tidewarden.Bench;

/// <summary>One player's first four weeks, two sittings a day, without paying: how the island grows, and what is met on the way.</summary>
internal static class MonthOfPlay
{
    private const int Days = 28;

    /// <summary>The hours at which the player sits down. The first sitting begins at noon.</summary>
    private const int Morning = 8, Evening = 20;

    public static void Run() => Play(pays: false);

    internal static void Play(bool pays)
    {
        int days = int.TryParse(Environment.GetEnvironmentVariable("DAYS"), CultureInfo.InvariantCulture, out int some) ? some : Days;
        Console.WriteLine("wanted: 25 spins a sitting; island 2 after the first, 6 within a week; at most 3 windows unasked on a usual day");
        using var play = new PlaySession { ShowsDailyCodes = true, ServerOptions = new ServerOptions() };
        bool isDetailed = Environment.GetEnvironmentVariable("DETAIL") is not null;
        var player = new SensiblePlayer(play, pays) { Diary = isDetailed ? [] : null };
        var ledger = new MonthLedger();
        long start = Stopwatch.GetTimestamp();
        Console.WriteLine("day    island  levels  spins     coins  energy   gems  minutes  unasked");
        for (int sitting = 0; sitting < days * 2; sitting++)
        {
            ledger.Day = sitting / 2 + 1;
            play.Server.Game.Watcher = ledger;
            DateTime began = Clock.UtcNow;
            int spun = ledger.Spins;
            ledger.IsPlaying = false;
            player.Arrive();
            ledger.IsPlaying = true;
            player.Spin();
            player.LookAround();
            player.Spin();
            player.Compare();

            double minutes = (Clock.UtcNow - began).TotalMinutes;
            string name = $"{ledger.Day}{(sitting % 2 == 0 ? "a" : "b")}";
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{name,-6} {Global.islandData.islandId,6}  {Global.islandData.buildingDataList.Sum(one => one.level),6}"
                + $"  {ledger.Spins - spun,5}  {Global.userData.Money.RealValue,8:N0}  {Global.userData.Energy.Value,6}  {Global.userData.Diamond.Value,5}"
                + $"  {minutes,7:F0}  {string.Join(' ', player.Unasked)}"));
            if (isDetailed)
            {
                Console.WriteLine($"       energy of {string.Join(", ", ledger.EnergyGiven.Select(pair => $"{pair.Key} {pair.Value}"))}");
                player.Diary!.ForEach(line => Console.WriteLine($"       | {line}"));
                player.Diary.Clear();
            }

            ledger.EnergyGiven.Clear();
            ledger.IsPlaying = false;
            play.StayAway((NextSitting(Clock.UtcNow) - Clock.UtcNow).TotalSeconds);
        }

        PrintAccounts(ledger);
        PrintCalendar(ledger, play.Server.Game);
        Console.WriteLine($"{player.Complaints.Count} kinds of complaints; {Stopwatch.GetElapsedTime(start).TotalMinutes:F0} minutes");
        foreach ((string complaint, int times) in player.Complaints) Console.WriteLine($"{times,4} x {complaint.ReplaceLineEndings(" ")}");
    }

    private static DateTime NextSitting(DateTime now) => now.Hour < Evening - 1 ? now.Date.AddHours(Evening) : now.Date.AddDays(1).AddHours(Morning);

    private static void PrintAccounts(MonthLedger ledger)
    {
        Console.WriteLine("feature                first  paid  requests          coins  energy   gems  things");
        foreach ((string name, MonthLedger.Account account) in ledger.Accounts.OrderBy(pair => pair.Value.FirstDay))
            Console.WriteLine($"{name,-24} {account.FirstDay,3}  {account.FirstPaid,4}  {account.Requests,8}  {account.Coins,13:N0}  {account.Energy,6}  {account.Gems,5}  {account.Things,6}");
    }

    /// <summary>The rows of the calendar that the player has not used, or that have paid nothing that is counted.</summary>
    private static void PrintCalendar(MonthLedger ledger, Game game)
    {
        var owned = game.All<IActivity>().SelectMany(owner => owner.ActivityIds.Select(id => (id, ledger.Accounts.GetValueOrDefault(owner.GetType().Name)))).ToList();
        Console.WriteLine($"never used: {string.Join(' ', owned.Where(row => row.Item2 is null).Select(row => row.id))}");
        Console.WriteLine($"used, and paid nothing that is counted: {string.Join(' ', owned.Where(row => row.Item2 is { FirstPaid: 0 }).Select(row => row.id))}");
    }
}
