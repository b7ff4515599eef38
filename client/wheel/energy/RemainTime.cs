namespace Tidewarden.Client;

/// <summary>The wait for the next energy as the counters write it, without making a string.</summary>
public static class RemainTime
{
    public const int MaxLength = 8;

    /// <summary>"1:05", "59:59", "2:30:00"; empty when there is no wait.</summary>
    public static ReadOnlySpan<char> Format(int seconds, Span<char> buffer)
    {
        if (seconds < 1) return [];
        int hours = seconds / 3600 % 24, minutes = seconds / 60 % 60, length;
        if (hours > 0) buffer.TryWrite($"{hours}:{minutes}:{seconds % 60:D2}", out length);
        else buffer.TryWrite($"{minutes}:{seconds % 60:D2}", out length);
        return buffer[..length];
    }
}
