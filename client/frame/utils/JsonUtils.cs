using System.Globalization;
using System.Text.Json;

namespace Tidewarden.Client;

/// <summary>
/// Typed reads from JSON that never throw: a missing key gives the default, a bad shape is logged and gives zero.
/// A key that holds null reads as zero, false or empty, not as the default.
/// </summary>
public static class JsonUtils
{
    /// <summary>The result code of a reply that has none, or of no reply.</summary>
    public const int NoRet = int.MinValue;

    /// <summary>A doubled key would otherwise pass the parser and throw at the first read.</summary>
    internal static readonly JsonDocumentOptions Options = new() { AllowDuplicateProperties = false };

    private static readonly CultureInfo Invariant = CultureInfo.InvariantCulture;

    public static JsonNode? ParseJson(string? text)
    {
        if (string.IsNullOrEmpty(text)) return null;
        try
        {
            return JsonNode.Parse(text, documentOptions: Options);
        }
        catch (Exception exception) when (exception is JsonException or ArgumentException or InvalidOperationException)
        {
            // Not the message: it quotes the text, which may hold keys.
            Debug.LogError("Parse json fail : " + exception.StackTrace);
            return null;
        }
    }

    /// <summary>A ".json" file that came with the program, named without its ending.</summary>
    public static JsonNode? ReadFromResource(string path) => ReadFromPath(Path.Combine(ContentFolders.Packed, path + ".json"));

    public static JsonNode? ReadFromPath(string path)
    {
        if (!File.Exists(path)) return null;
        try
        {
            return ParseJson(FileEx.ReadAllText(path));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Debug.LogException(exception);
            return null;
        }
    }

    /// <summary>The server's result code: 0 is success.</summary>
    public static int GetRequestRet(this JsonNode? reply) => reply.GetInt("ret", NoRet);

    public static bool HasKey(this JsonNode? node, string key) => Find(node, key, out _);

    public static int GetInt(this JsonNode? node, string key, int defaultValue = 0) =>
        Find(node, key, out JsonNode? value) ? ToInt(value) : defaultValue;

    public static long GetLong(this JsonNode? node, string key, long defaultValue = 0) =>
        Find(node, key, out JsonNode? value) ? ToLong(value) : defaultValue;

    public static float GetFloat(this JsonNode? node, string key, float defaultValue = 0) =>
        Find(node, key, out JsonNode? value) ? ToFloat(value) : defaultValue;

    public static double GetDouble(this JsonNode? node, string key, double defaultValue = 0) =>
        Find(node, key, out JsonNode? value) ? ToDouble(value) : defaultValue;

    public static bool GetBool(this JsonNode? node, string key, bool defaultValue = false) =>
        Find(node, key, out JsonNode? value) ? ToBool(value) : defaultValue;

    public static string GetString(this JsonNode? node, string key, string defaultValue = "") =>
        Find(node, key, out JsonNode? value) ? ToString(value) : defaultValue;

    public static JsonNode? GetJson(this JsonNode? node, string key) => Find(node, key, out JsonNode? value) ? value : null;

    public static JsonNode?[] GetArray(this JsonNode? node, string key) => ToArray(node.GetJson(key));

    public static int ToInt(JsonNode? node)
    {
        if (node == null) return 0;
        if (node is JsonValue value && value.TryGetValue(out int number)) return number;
        string text = ToString(node);
        if (int.TryParse(text, NumberStyles.Integer, Invariant, out number)) return number;
        Debug.LogError(text == "" ? "Parse int fail. Json is empty." : "Parse int fail.:" + text);
        return 0;
    }

    /// <summary>A fraction is cut off towards zero.</summary>
    public static long ToLong(JsonNode? node)
    {
        if (node == null) return 0;
        if (node is JsonValue value && value.TryGetValue(out long number)) return number;
        string text = ToString(node);
        if (long.TryParse(text, NumberStyles.Integer, Invariant, out number)) return number;
        if (TryParseDouble(text, out double fraction)) return (long)fraction;
        Debug.LogError(text == "" ? "Parse long fail. Json is empty." : "Parse long fail.: " + text);
        return 0;
    }

    public static double ToDouble(JsonNode? node)
    {
        if (node == null) return 0;
        if (node is JsonValue value && value.TryGetValue(out double number) && double.IsFinite(number)) return number;
        string text = ToString(node);
        if (text == "") Debug.LogError("Parse double fail. Json is empty.");
        if (TryParseDouble(text, out number)) return number;
        Debug.LogError("Double parse fail.: " + text);
        return 0;
    }

    public static float ToFloat(JsonNode? node) => (float)ToDouble(node);

    /// <summary>Only true and the text "true", in any case, are true; the number 1 is not.</summary>
    public static bool ToBool(JsonNode? node) => ToString(node).Equals("true", StringComparison.OrdinalIgnoreCase);

    /// <summary>A text as it is, a number in its shortest form (7.0 as "7"); empty for none and for an array.</summary>
    public static string ToString(JsonNode? node)
    {
        if (node is null or JsonArray) return "";
        try
        {
            if (node is JsonValue value && value.TryGetValue(out string? text)) return text;
            string json = node.ToJsonString();
            bool isFraction = node.GetValueKind() == JsonValueKind.Number && json.AsSpan().ContainsAny('.', 'e', 'E');
            return isFraction ? double.Parse(json, Invariant).ToString(Invariant) : json;
        }
        catch (Exception exception) when (exception is InvalidOperationException or ArgumentException)
        {
            // Half a surrogate pair, from a name that somebody cut in the wrong place.
            Debug.LogException(exception);
            return "";
        }
    }

    public static JsonNode?[] ToArray(JsonNode? node)
    {
        if (node is JsonArray array) return [.. array];
        if (node != null) Debug.LogWarning("This json is not a array.");
        return [];
    }

    private static bool Find(JsonNode? node, string key, out JsonNode? value)
    {
        value = null;
        return node is JsonObject members && members.TryGetPropertyValue(key, out value);
    }

    private static bool TryParseDouble(string text, out double number) =>
        double.TryParse(text, NumberStyles.Float, Invariant, out number) && double.IsFinite(number);
}
