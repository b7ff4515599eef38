namespace Tidewarden.Server;

/// <summary>
/// The list of activities that a client asks for at the login and on each new island: the calendar's rows, as their owners fill them in.
/// </summary>
internal sealed class ActivityList : Feature
{
    /// <summary>The entrance of the panel, through which the player reaches what a full bar leaves out.</summary>
    public const string PanelEntrance = "activity";

    /// <summary>For an event that is over but still listed, with no reward for the player: the client does not open its window by itself.</summary>
    public const int ActiveStatus = (int)Status.Active;

    private const int JumpOperation = 1;

    /// <summary>How many entrances a bar has room for. The client's bars know no limit.</summary>
    private static readonly Dictionary<ActivityPlace, int> Room = new()
    {
        [ActivityPlace.TopLeft] = 3, [ActivityPlace.TopRight] = 3, [ActivityPlace.BottomLeft] = 2, [ActivityPlace.BottomRight] = 2,
        [ActivityPlace.Build] = 2,
    };

    private Dictionary<string, IActivity>? _owners;

    private enum Status { New = 2, Active = 3, OverButReward = 4, Waiting = 5 }

    private ActivityCalendar Calendar => Get<ActivityCalendar>();

    public IActivity? OwnerOf(string id)
    {
        _owners ??= Game.All<IActivity>()
            .SelectMany(owner => owner.ActivityIds, (owner, owned) => KeyValuePair.Create(Calendar.Row(owned).Id, owner))
            .ToDictionary();
        return _owners.GetValueOrDefault(id);
    }

    [Path("action/get/")]
    public Reply List(Player player)
    {
        Get<Shop>().NoteIsland(player);
        var lists = new JsonArray();
        var room = new Dictionary<ActivityPlace, int>(Room);
        foreach (ActivityRow row in Calendar.Rows.OrderBy(row => row.Id != PanelEntrance).ThenBy(row => row.Priority))
        {
            if (row.IsBehind(player.Island.Id) || OwnerOf(row.Id) is not { } owner || RunToList(row) is not { } run) continue;
            JsonObject entry = Entry(row, run);
            if (!owner.List(player, run, entry)) continue;
            entry["location"] = string.Join('|', row.Places.Where(TakeRoom).Select(place => (int)place));
            lists.Add(entry);
        }

        return Ok().Beside("lists", lists);

        bool TakeRoom(ActivityPlace place) => !room.ContainsKey(place) || room[place]-- > 0;
    }

    // To the client's features a run that is still to come looks like one that is on, so only rows with days "ahead" are listed early.
    private ActivityRun? RunToList(ActivityRow row) =>
        Calendar.Listed(row.Id)
        ?? (Calendar.Next(row.Id) is { } next && next.Start - Clock.Now <= ActivityRow.Seconds(row.Ahead) ? next : null);

    // "stay" is never sent: it would override a record's own condition for being shown.
    private JsonObject Entry(ActivityRow row, ActivityRun run)
    {
        long now = Clock.Now;
        var entry = new JsonObject
        {
            ["id"] = row.Id, ["priority"] = row.Priority, ["unlockPlanet"] = row.From, ["closePlanet"] = row.To, ["sid"] = run.Sid,
            ["mode"] = run.Mode, ["status"] = (int)StatusOf(run, now),
        };
        if (row.Jump != 0) entry.With(new { operate = JumpOperation, jumpOrText = row.Jump });
        if (run.End == ActivityRun.Never) return entry;
        entry.With(new { startTime = run.Start - now, endTime = run.End - now });

        // With this key the client shows a countdown, and hides the entrance once that has run out: a run that is over goes without it.
        if (run.End > now) entry["remainTime"] = run.End - now;
        return entry;
    }

    // The client reads "new" again on every day for which it is sent.
    private Status StatusOf(ActivityRun run, long now) =>
        run.Start > now ? Status.Waiting
        : run.End <= now ? Status.OverButReward
        : run.End != ActivityRun.Never && run.Start >= Clock.StartOfDay(Clock.Today) ? Status.New
        : Status.Active;
}
