using Google.Protobuf;

namespace Tidewarden.Server;

/// <summary>Teams that really sail against each other, because a player has come for one of them.</summary>
internal sealed class RaceRoom
{
    /// <summary>By their start places.</summary>
    public List<RaceTeam> Teams { get; } = [];

    /// <summary>From a round's start to the next stand-by.</summary>
    public RaceHeat? Heat { get; set; }

    /// <summary>The teams whose results have been made known in this round.</summary>
    public List<RaceTeam> Settled { get; } = [];

    public IEnumerable<RaceVisit> Visitors => Teams.SelectMany(team => team.Visitors);

    public void Add(RaceTeam team)
    {
        Teams.Add(team);
        team.Room = this;
        team.Crew.SetMates(team.Entry.Mates);
    }

    public void Remove(RaceTeam team)
    {
        Teams.Remove(team);
        team.Room = null;
        team.Ship = null;
    }

    public UnionCompetitionArenaInfo Describe(RaceTeam own) =>
        new() { Teams = { Teams.Select((team, place) => team.Describe(place)) }, MyTeamIndex = (uint)Teams.IndexOf(own) };

    public void Tell(IMessage notice)
    {
        foreach (RaceTeam team in Teams) team.Tell(notice);
    }

    public void TellArena(long now)
    {
        foreach (RaceTeam team in Teams.Where(team => team.Visitors.Count > 0))
            team.Tell(new UnionCompetitionArenaInfoNotify { ArenaInfo = Describe(team), ServerMilli = (ulong)now });
    }

    public void SendNewFrames()
    {
        foreach (FSyncFrameNotify notice in Heat?.Frames.TakeNews() ?? [])
        {
            foreach (RaceVisit visit in Visitors) visit.PushDatagram(notice);
        }
    }
}
