namespace Tidewarden.Engine;

/// <summary>
/// Turns what the window tells of scrolling into notches of a mouse wheel. macOS and Wayland also tell how far fingers move on a trackpad.
/// That makes fractions of a notch, by which the content goes as far as the fingers.
/// </summary>
internal sealed class NotchCounter
{
    /// <summary>The window tells a tenth of the points by which fingers move.</summary>
    private const float TrackpadStep = 10;

    /// <summary>After so many seconds without a move, a wheel may have taken over from the trackpad.</summary>
    private const float Rest = 0.3f;

    private bool _onTrackpad;
    private double _movedAt = double.NegativeInfinity;

    /// <param name="way">As the window tells it.</param>
    /// <param name="videoDriver">The window library's name for the system that shows the window.</param>
    public float Count(float way, string? videoDriver)
    {
        bool isMac = videoDriver == "cocoa";
        if (!isMac && videoDriver != "wayland") return way;

        _onTrackpad = !IsWheels(way, isMac) || (_onTrackpad && Clock.Uptime - _movedAt < Rest);
        _movedAt = Clock.Uptime;
        if (_onTrackpad) return way * TrackpadStep / ScrollView.WheelStep;

        // A Mac tells a slow notch as a tenth of one, and a quick one as several.
        return isMac ? MathF.CopySign(MathF.Ceiling(MathF.Abs(way)), way) : way;
    }

    /// <summary>A wheel turns by whole parts of a notch. Fingers hardly ever meet one, except that on a Mac their tenths hold the halves.</summary>
    private static bool IsWheels(float way, bool isMac)
    {
        int partsOfNotch = isMac ? 65536 : 120;
        bool isWholePart = float.IsInteger(MathF.Round(way * partsOfNotch, 3));
        return isWholePart && !(isMac && MathF.Abs(way % 1) == 0.5f);
    }
}
