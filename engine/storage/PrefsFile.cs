using System.Buffers;
using System.Globalization;
using System.Text.Json;

namespace Tidewarden.Engine;

/// <summary>
/// The stored settings on disk: a JSON file with one section a kind of value, and a spare copy for the day when a power cut or an
/// editor ruins the first.
/// </summary>
internal static class PrefsFile
{
    public const string Name = "settings.json";
    public const string SpareEnding = ".spare";

    public static Dictionary<string, object> Read(string path)
    {
        // Whoever deletes the file wants a fresh start, not the spare.
        if (!File.Exists(path)) return [];
        return TryRead(path) ?? TryRead(path + SpareEnding) ?? [];
    }

    public static void Write(string path, Dictionary<string, object> values)
    {
        var buffer = new ArrayBufferWriter<byte>();
        using (var json = new Utf8JsonWriter(buffer, new JsonWriterOptions { Indented = true }))
        {
            json.WriteStartObject();
            WriteSection<int>("ints", json.WriteNumber);
            // As text, because JSON has no number for infinity.
            WriteSection<float>("floats", (key, value) => json.WriteString(key, value.ToString(CultureInfo.InvariantCulture)));
            WriteSection<string>("strings", json.WriteString);
            json.WriteEndObject();

            void WriteSection<T>(string name, Action<string, T> write)
            {
                json.WriteStartObject(name);
                foreach ((string key, object value) in values)
                    if (value is T typed) write(key, typed);
                json.WriteEndObject();
            }
        }
        SafeFile.Write(path, buffer.WrittenSpan);
        SafeFile.Write(path + SpareEnding, buffer.WrittenSpan);
    }

    private static Dictionary<string, object>? TryRead(string path)
    {
        try
        {
            using var document = JsonDocument.Parse(File.ReadAllBytes(path));
            var values = new Dictionary<string, object>();
            foreach (JsonProperty entry in Section("ints")) values[entry.Name] = entry.Value.GetInt32();
            foreach (JsonProperty entry in Section("floats"))
                values[entry.Name] = float.Parse(entry.Value.ToString(), CultureInfo.InvariantCulture);
            foreach (JsonProperty entry in Section("strings")) values[entry.Name] = entry.Value.ToString();
            return values;

            JsonElement.ObjectEnumerator Section(string name) => document.RootElement.GetProperty(name).EnumerateObject();
        }
        catch (Exception e) when (e is JsonException or FormatException or InvalidOperationException or KeyNotFoundException
                                      or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Cannot read {Path.GetFileName(path)}: {e.Message}");
            return null;
        }
    }
}
