namespace Tidewarden.Client;

/// <summary>Keeps a text true that changes with the seconds, such as the time that is left.</summary>
public static class Ticker
{
    /// <summary>A routine that asks for the words at once and then every second, until there are none. The last ones stay.</summary>
    public static IEnumerator Show(Text text, Func<string?> words)
    {
        while (words() is { } now)
        {
            text.Value = now;
            // With the clock, or two countdowns to one moment would differ by a second.
            for (long second = NewDays.LocalTimeStamp; second == NewDays.LocalTimeStamp;) yield return null;
        }
    }
}
