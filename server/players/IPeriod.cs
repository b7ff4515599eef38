namespace Tidewarden.Server;

/// <summary>A player's record that holds for one day, one week or one run of an event. <see cref="Player.State{T}(int)"/> begins it anew.</summary>
internal interface IPeriod
{
    /// <summary>The number of the day, the week or the run; 0 before the first.</summary>
    int Period { get; set; }
}
