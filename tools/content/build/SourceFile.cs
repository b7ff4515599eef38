using System.Text;

namespace Tidewarden.Content;

/// <summary>A file of the content folder, read when first asked for.</summary>
internal sealed class SourceFile(string fullPath, string path, string name)
{
    private byte[]? _bytes;
    private string? _text;

    /// <summary>Seen from the repository's root, with forward slashes.</summary>
    public string Path { get; } = path;

    /// <summary>The path below its folder of the content, without the last ending.</summary>
    public string Name { get; } = name;

    public string Ending => System.IO.Path.GetExtension(Path);

    public byte[] Bytes => _bytes ??= File.ReadAllBytes(fullPath);

    public string Text => _text ??= Encoding.UTF8.GetString(Bytes).TrimStart('\uFEFF');

    public bool IsText => !Bytes.AsSpan(0, Math.Min(Bytes.Length, 512)).Contains((byte)0);

    /// <summary>The trimmed lines with their numbers, without the empty ones and those that begin with "#".</summary>
    public IEnumerable<(int Number, string Text)> Lines() =>
        Text.Split('\n').Select((text, index) => (Number: index + 1, Text: text.Trim())).Where(line => line.Text is not ("" or ['#', ..]));

    public int LineAt(int offset) => Text.AsSpan(0, offset).Count('\n') + 1;

    public ContentException Error(int line, string reason) => new(Path, line, reason);
}
