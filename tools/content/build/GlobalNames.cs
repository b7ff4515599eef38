using System.Buffers;

namespace Tidewarden.Content;

/// <summary>Finds what may be the global name of an asset in a text of any format.</summary>
internal static class GlobalNames
{
    private static readonly SearchValues<char> Letters =
        SearchValues.Create("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_-./");

    public static string[] In(string text) => [.. Places(text).Select(place => place.Name).Distinct()];

    public static IEnumerable<(string Name, int Offset)> Places(string text)
    {
        int slash = text.IndexOf('/');
        while (slash >= 0)
        {
            int start = text.AsSpan(0, slash).LastIndexOfAnyExcept(Letters) + 1;
            int rest = text.AsSpan(slash).IndexOfAnyExcept(Letters);
            int end = rest < 0 ? text.Length : slash + rest;
            if (start < slash && text[end - 1] != '/') yield return (text[start..end].TrimEnd('.'), start);
            slash = text.IndexOf('/', end);
        }
    }
}
