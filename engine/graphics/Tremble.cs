namespace Tidewarden.Engine;

/// <summary>A window's way of vibrating: the whole picture trembles by a few points. Places and the pointer stay where they are.</summary>
public static class Tremble
{
    private const float Points = 3;

    private static double _until;
    private static int _untilFrame = -1;

    static Tremble()
    {
        World.Resetting += () =>
        {
            _until = 0;
            _untilFrame = -1;
        };
    }

    public static bool IsOn => Clock.Uptime < _until || Time.Frame <= _untilFrame;

    /// <summary>Real seconds, and one frame at least. It never shortens a trembling that is under way.</summary>
    public static void For(float seconds)
    {
        _until = Math.Max(_until, Clock.Uptime + seconds);
        _untilFrame = Time.Frame + 1;
    }

    /// <summary>Where this frame is drawn: a little larger than the screen while it trembles, so that no edge shows.</summary>
    internal static Box Move(Box screen)
    {
        if (!IsOn) return screen;
        var reach = new Vector2(MathF.Ceiling(Points * Screen.PixelsPerPoint));
        Vector2 offset = reach * new Vector2(Time.Frame % 2 * 2 - 1, Time.Frame % 3 - 1);
        return new Box(screen.Min - reach + offset, screen.Size + 2 * reach);
    }
}
