namespace Tidewarden.Server;

/// <summary>One player's day of offers.</summary>
[Saved("ads")]
internal sealed class AdState : DayState
{
    /// <summary>A film that began before midnight, or before the end of its event, may end after it: so long its offer is still honoured.</summary>
    public const int GraceSeconds = 150;

    /// <summary>-1 once the player has agreed to personal ads, else how often they declined.</summary>
    public int Consent { get; set; }

    public Dictionary<string, SceneDay> Scenes { get; set; } = [];

    /// <summary>The prizes of the lottery as the player was last shown them.</summary>
    public List<Prize> Lottery { get; set; } = [];

    public SceneDay Of(string scene)
    {
        if (!Scenes.TryGetValue(scene, out SceneDay? day)) Scenes[scene] = day = new SceneDay();
        return day;
    }

    public void Follow(AdState last, ServerClock clock)
    {
        Consent = last.Consent;
        Lottery = last.Lottery;
        long graceEnds = clock.StartOfDay(Period) + GraceSeconds;
        if (Period == last.Period + 1 && clock.Now < graceEnds)
            Scenes = last.Scenes.ToDictionary(pair => pair.Key, pair => pair.Value.Late(graceEnds));
    }
}

/// <summary>One scene on one day.</summary>
internal sealed class SceneDay
{
    /// <summary>Offers that the client has reported, be they taken or declined.</summary>
    public int Offered { get; set; }

    public int Rewarded { get; set; }

    /// <summary>Reported, and not claimed yet. It may be an offer of the day before.</summary>
    public int Unclaimed { get; set; }

    /// <summary>The server has promised the reward, and pays it even if the condition no longer holds.</summary>
    public bool IsConfirmed { get; set; }

    /// <summary>Prizes that wait in the player's chest, the first one first.</summary>
    public List<StoredOffer> Stored { get; set; } = [];

    /// <summary>Stored prizes whose films have been reported, and that are not claimed yet.</summary>
    public List<StoredOffer> Taken { get; set; } = [];

    /// <summary>Yesterday's stored prizes, for the film that was under way.</summary>
    public List<StoredOffer> Yesterdays { get; set; } = [];

    public long YesterdayEnds { get; set; }

    /// <summary>Turns the first stored prize into one that can be claimed.</summary>
    public bool TryTakeStored(long now)
    {
        List<StoredOffer> from = Stored.Count == 0 && now < YesterdayEnds ? Yesterdays : Stored;
        if (from.Count == 0) return false;
        Taken.Add(from[0]);
        from.RemoveAt(0);
        return true;
    }

    public SceneDay Late(long until) => new()
    {
        Unclaimed = Unclaimed, IsConfirmed = IsConfirmed, Taken = Taken, Yesterdays = Stored, YesterdayEnds = until,
    };
}

/// <param name="Param">What the client sends back with the claim; the server goes by the prizes.</param>
internal sealed record StoredOffer(List<Prize> Prizes, string Param);
