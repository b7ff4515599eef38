namespace Tidewarden.Client;

public static class CustomExtensions
{
    public static bool EqualsAny(this string? text, params ReadOnlySpan<string?> values)
    {
        foreach (string? value in values)
            if (text == value) return true;
        return false;
    }
}

public static class EnumExtension
{
    public static int EnumCounter(this IEnumerable sequence)
    {
        int count = 0;
        foreach (object? _ in sequence) count++;
        return count;
    }
}
