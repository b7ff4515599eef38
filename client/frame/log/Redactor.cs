using System.Text.RegularExpressions;

namespace Tidewarden.Client;

/// <summary>
/// Keeps session keys, tokens, passwords and payment data out of the log. Every line passes through it.
/// It knows secrets by the name of their field (in JSON, forms, headers and message dumps) and by their value.
/// </summary>
public static class Redactor
{
    public const string Mask = "***";

    // Shorter values would blank out ordinary words and numbers.
    private const int ShortestSecret = 6;
    private const int SecretsKept = 32;

    private const string SecretNames =
        @"\w*(?:token|secret|password|passwd|pwd|credential|receipt|signature)\w*|_?(?:mt|s|crypt|sym|chat|session|pf)_?key|_?sig|_?sign" +
        @"|authorization|rpcData|originalJson|purchaseData|card_?(?:no|number|code|serial)|pin|e?mail";

    private const string Value =
        """
        "(?:[^"\\]|\\.)*"?|\\"(?:[^\\]|\\[^"])*(?:\\")?|\{(?:[^{}]|\{[^{}]*\})*\}?|\[[^\]]*\]?|(?:Bearer |Basic )?[^\s&,;"}\]]+
        """;

    // Made at the first line that is written: most runs write none.
    private static readonly Lazy<Regex> SecretField = new(() => new Regex(
        $"""(?<name>\b(?:{SecretNames})(?:\\?")?[ \t]*[:=][ \t]*)(?:{Value})""", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant));

    // Replaced as a whole, never changed: other threads log too.
    private static volatile string[] _secrets = [];

    static Redactor() => World.Resetting += () => _secrets = [];

    /// <summary>From now on this value is masked wherever it turns up in a line.</summary>
    public static void Hide(string? secret)
    {
        if (secret == null || secret.Length < ShortestSecret || _secrets.Contains(secret)) return;
        _secrets = [secret, .. _secrets.Take(SecretsKept - 1)];
    }

    public static string Clean(string text)
    {
        foreach (string secret in _secrets) text = text.Replace(secret, Mask);
        return text.AsSpan().ContainsAny(':', '=') ? SecretField.Value.Replace(text, "${name}" + Mask) : text;
    }
}
