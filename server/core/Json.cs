using System.Text.Encodings.Web;
using System.Text.Json;

namespace Tidewarden.Server;

/// <summary>JSON as it goes to clients: members keep the names that they are written with.</summary>
internal static class Json
{
    public static readonly JavaScriptEncoder Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping;

    private static readonly JsonSerializerOptions Format = new() { Encoder = Encoder };

    public static JsonNode From(object value) => value as JsonNode ?? JsonSerializer.SerializeToNode(value, Format)!;

    public static byte[] Bytes(object value) => JsonSerializer.SerializeToUtf8Bytes(value, Format);

    /// <summary>Moves the members of an anonymous object or a JSON object into this one.</summary>
    public static JsonObject With(this JsonObject target, object members)
    {
        JsonObject source = From(members).AsObject();
        KeyValuePair<string, JsonNode?>[] pairs = [.. source];
        source.Clear();
        foreach ((string key, JsonNode? value) in pairs) target[key] = value;
        return target;
    }
}
