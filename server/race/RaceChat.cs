using System.Globalization;

namespace Tidewarden.Server;

/// <summary>A crew's chat room: its union's id, followed by the day's date. That is the device's, so a day more or less is let pass.</summary>
internal sealed class RaceChat : Feature, IChatRooms
{
    public bool Admits(Player player, string room)
    {
        if (Get<Races>().Unions?.UnionOf(player) is not (> 0 and int union)) return false;
        DateTime now = DateTime.UnixEpoch.AddSeconds(Clock.Now);
        return Enumerable.Range(-1, 3).Any(days => room == string.Create(CultureInfo.InvariantCulture, $"{union}{now.AddDays(days):yyyyMMdd}"));
    }
}
