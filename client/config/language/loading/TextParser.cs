using System.Text;

namespace Tidewarden.Client;

/// <summary>The format of string tables: lines of "key = value", with \n for a line break.</summary>
public static class TextParser
{
    /// <summary>Merges: entries that the text does not name stay as they are.</summary>
    public static void Parse(string text, Dictionary<string, string> dictionary, bool deleteComments = false)
    {
        foreach (Range range in text.AsSpan().SplitAny('\r', '\n'))
        {
            ReadOnlySpan<char> line = text.AsSpan(range);
            int equals = line.IndexOf('=');
            if (equals < 0) continue;
            string value = line[(equals + 1)..].Trim().ToString();
            if (deleteComments)
                value = value.Split("//", StringSplitOptions.RemoveEmptyEntries).FirstOrDefault("").Trim();
            dictionary[line[..equals].Trim().ToString()] = value.Replace("\\n", "\n");
        }
    }

    public static void ToString(Dictionary<string, string> dictionary, out string text)
    {
        var lines = new StringBuilder();
        foreach ((string key, string value) in dictionary) lines.Append($"{key} = {value.Replace("\n", "\\n")}\n");
        text = lines.ToString();
    }

    /// <summary>A file's entries. Thousands of lines take longer than a frame may: call it off the main thread.</summary>
    internal static Dictionary<string, string> Read(byte[] file)
    {
        Dictionary<string, string> table = [];
        Parse(PublishedFile.TextOf(file), table);
        return table;
    }

    internal static void Merge(Dictionary<string, string> entries, Dictionary<string, string> into)
    {
        into.EnsureCapacity(entries.Count);
        foreach ((string key, string value) in entries) into[key] = value;
    }
}
