using System.Globalization;

namespace Tidewarden.Wire;

/// <summary>What a form field may be given: a text (null counts as empty), or an integer, which travels in decimal.</summary>
public readonly struct FormValue(string? text)
{
    public string Text => text ?? "";

    public static implicit operator FormValue(string? text) => new(text);

    public static implicit operator FormValue(long number) => new(number.ToString(CultureInfo.InvariantCulture));
}
