using System.Text.Json;

namespace Quorvel;

/// <summary>The members of a JSON object from outside. A text that is no object has none, and a member of another kind is missing.</summary>
internal readonly struct JsonFields
{
    private readonly JsonElement _root;

    public JsonFields(string? json)
    {
        if (string.IsNullOrEmpty(json)) return;
        try
        {
            _root = JsonElement.Parse(json);
        }
        catch (JsonException)
        {
            _root = default;
        }
    }

    public string Text(string key) => Find(key, JsonValueKind.String)?.GetString() ?? "";

    public double? Number(string key) => Find(key, JsonValueKind.Number)?.GetDouble();

    private JsonElement? Find(string key, JsonValueKind kind) =>
        _root.ValueKind == JsonValueKind.Object && _root.TryGetProperty(key, out JsonElement value) && value.ValueKind == kind ? value : null;
}
