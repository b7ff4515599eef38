using System.Text.Json.Serialization;

namespace Tidewarden.Server;

/// <summary>
/// A record that holds for one day, one week or one run of an event. <see cref="Player.State{T}(int, Action{T, T})"/> and
/// <see cref="SharedStore.Get{T}(string, int, Action{T})"/> begin it anew.
/// </summary>
internal interface IPeriod
{
    /// <summary>The number of the day, the week or the run; 0 before the first.</summary>
    int Period { get; set; }
}

internal abstract class DayState : IPeriod
{
    [JsonPropertyName("day")] public int Period { get; set; }
}

internal abstract class RunState : IPeriod
{
    [JsonPropertyName("run")] public int Period { get; set; }

    /// <summary>The run is over, and what was left to claim in it has been given: see <see cref="RunEvent{T}"/>.</summary>
    public bool IsSettled { get; set; }
}
