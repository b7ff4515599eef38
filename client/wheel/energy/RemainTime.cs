namespace Tidewarden.Client;

/// <summary>The wait for the next energy as the counters write it, without making a string.</summary>
public static class RemainTime
{
    public const int MaxLength = 8;

    /// <summary>"1:05", "59:59", "2:30:00"; empty when there is no wait.</summary>
    public static ReadOnlySpan<char> Format(int seconds, Span<char> buffer)
    {
        if (seconds < 1) return [];
        int length = 0;
        int hours = seconds / 3600 % 24;
        if (hours > 0) Append(buffer, ref length, hours, "D", colon: true);
        Append(buffer, ref length, seconds / 60 % 60, "D", colon: true);
        Append(buffer, ref length, seconds % 60, "D2", colon: false);
        return buffer[..length];
    }

    private static void Append(Span<char> buffer, ref int length, int number, ReadOnlySpan<char> format, bool colon)
    {
        number.TryFormat(buffer[length..], out int written, format);
        length += written;
        if (colon) buffer[length++] = ':';
    }
}
