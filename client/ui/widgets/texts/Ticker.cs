namespace Tidewarden.Client;

/// <summary>Keeps a text true that changes with the seconds, such as the time that is left.</summary>
public static class Ticker
{
    // Waiting allocates nothing: by the time that one of them is needed again, all who wait for it have gone on.
    private static Second _latest = new(), _other = new();

    /// <summary>
    /// For a routine to wait until the clock's second changes. By waits of one second, two countdowns to one moment would drift apart.
    /// </summary>
    public static IOperation NextSecond
    {
        get
        {
            if (_latest.IsDone) (_latest, _other) = (_other, _latest);
            _latest.Stamp = NewDays.LocalTimeStamp;
            return _latest;
        }
    }

    /// <summary>A routine that asks for the words at once and then every second, until there are none. The last ones stay.</summary>
    public static IEnumerator Show(Text text, Func<string?> words)
    {
        while (words() is { } now)
        {
            text.Value = now;
            yield return NextSecond;
        }
    }

    private sealed class Second : IOperation
    {
        public long Stamp { get; set; }

        public bool IsDone => NewDays.LocalTimeStamp != Stamp;
    }
}
