namespace Tidewarden.Server;

/// <summary>The dearest box of cards is worth more than all other films of a day: it can be had for one on Sundays only.</summary>
internal sealed class GreatCardBox : Feature, IAdScene
{
    public IEnumerable<string> AdScenes => ["superGuardCardBox"];

    public bool IsOpen(Player player, string scene) => Clock.Weekday == DayOfWeek.Sunday;

    public bool HasJustClosed(Player player, string scene) =>
        Clock.Weekday == DayOfWeek.Monday && Clock.Now < Clock.StartOfDay(Clock.Today) + AdState.GraceSeconds;
}
