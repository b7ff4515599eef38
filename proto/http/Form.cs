using System.Collections;
using System.Globalization;
using System.Net;
using System.Text;

namespace Tidewarden.Wire;

/// <summary>The fields of a request, in the order in which they were added. A name may come twice; the last one is read.</summary>
public sealed class Form : IEnumerable<KeyValuePair<string, string>>
{
    public const string ContentType = "application/x-www-form-urlencoded";
    public const int MaxBytes = 4 << 20;
    public const int MaxFields = 1000;

    private readonly List<KeyValuePair<string, string>> _fields = [];

    public int Count => _fields.Count;

    /// <summary>Appends a field: <c>new Form { ["id"] = 3, ["name"] = "Ann" }</c>.</summary>
    public FormValue this[string name]
    {
        set => Add(name, value);
    }

    public void Add(string name, FormValue value) => _fields.Add(new(name, value.Text));

    public bool Has(string name) => Find(name) != null;

    /// <summary>The field's text, or null when there is no such field.</summary>
    public string? Find(string name)
    {
        for (int i = _fields.Count - 1; i >= 0; i--)
        {
            if (_fields[i].Key == name) return _fields[i].Value;
        }
        return null;
    }

    public string Text(string name, string fallback = "") => Find(name) ?? fallback;

    /// <summary>The fallback stands for a field that is missing, no number, or out of range.</summary>
    public int Int(string name, int fallback = 0) =>
        int.TryParse(Find(name), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int value) ? value : fallback;

    /// <inheritdoc cref="Int"/>
    public long Long(string name, long fallback = 0) =>
        long.TryParse(Find(name), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out long value) ? value : fallback;

    /// <summary>The URL-encoded text. It holds the login tokens, so it is not for the log.</summary>
    public string ToText() =>
        string.Join('&', _fields.Select(field => $"{Uri.EscapeDataString(field.Key)}={Uri.EscapeDataString(field.Value)}"));

    /// <exception cref="WireException">The form is too large for the other end to read.</exception>
    public byte[] Encode()
    {
        if (Count > MaxFields) throw TooManyFields();
        string text = ToText();
        WireException.ThrowIfLonger(text.Length, MaxBytes, "The form");
        return Encoding.ASCII.GetBytes(text);
    }

    /// <summary>Reads URL-encoded fields. A field without "=" is empty; a broken escape stays as it is.</summary>
    /// <exception cref="WireException">Too many bytes or fields.</exception>
    public static Form Decode(ReadOnlySpan<byte> bytes)
    {
        WireException.ThrowIfLonger(bytes.Length, MaxBytes, "The form");
        var form = new Form();
        form._fields.Capacity = Math.Min(bytes.Count((byte)'&') + 1, MaxFields);
        foreach (Range range in bytes.Split((byte)'&'))
        {
            ReadOnlySpan<byte> field = bytes[range];
            if (field.IsEmpty) continue;
            if (form.Count == MaxFields) throw TooManyFields();
            int equals = field.IndexOf((byte)'=');
            if (equals < 0) form.Add(Unescape(field), "");
            else form.Add(Unescape(field[..equals]), Unescape(field[(equals + 1)..]));
        }
        return form;
    }

    public IEnumerator<KeyValuePair<string, string>> GetEnumerator() => _fields.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private static string Unescape(ReadOnlySpan<byte> bytes) => WebUtility.UrlDecode(Encoding.UTF8.GetString(bytes));

    private static WireException TooManyFields() => new($"The form has more than {MaxFields} fields.");
}
