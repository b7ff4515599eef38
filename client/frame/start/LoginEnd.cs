namespace Tidewarden.Client;

/// <summary>
/// The true end of a login. "Logout" only begins it: for about a second the managers still run, and would make anew whatever was
/// dropped then. Now they have gone, the event bus is empty, and whoever keeps something of the player in static state forgets it.
/// </summary>
public static class LoginEnd
{
    static LoginEnd() => World.Resetting += Raise;

    /// <summary>Subscribe once, in a static constructor. A plain event, since the bus forgets its listeners at this very moment.</summary>
    public static event Action? Happened;

    internal static void Raise()
    {
        foreach (Action listener in Delegate.EnumerateInvocationList(Happened)) Log.Guard(listener);
    }
}
