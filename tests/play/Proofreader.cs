using System.Text.RegularExpressions;

namespace Tidewarden.Play;

/// <summary>Finds the texts on the screen that a reader would stumble over.</summary>
public static partial class Proofreader
{
    /// <summary>A text that had to shrink further than this wants a shorter wording or more room.</summary>
    private const float SmallestScale = 0.7f;

    private const float Slack = 2;

    public static IEnumerable<Text> TextsOnScreen() => World.ActiveNodes().Select(node => node.Get<Text>()).OfType<Text>()
        .Where(text => text.IsRunning && !string.IsNullOrWhiteSpace(text.Value) && IsOnScreen(text.Node.ScreenPosition));

    /// <summary>A line for each text that is a raw key, cut, tiny or wider than its box.</summary>
    public static IEnumerable<string> Misprints() =>
        from text in TextsOnScreen()
        let fault = IsRaw(text) ? "is a raw key or has an unfilled place" : LayoutFault(text)
        where fault != null
        select $"\"{text.Value}\" at {text.Node} {fault}";

    public static bool IsRaw(Text text) => RawText().IsMatch(text.Value);

    [GeneratedRegex(@"^[A-Za-z]\w*(\.[A-Za-z_]\w*)+$|\{\d+\}")]
    private static partial Regex RawText();

    // The pages beside the one that is shown are switched on too.
    private static bool IsOnScreen(Vector2 point) => point.X >= 0 && point.X <= Screen.Width;

    private static string? LayoutFault(Text text)
    {
        TextLayout placed = text.Placed;
        if (placed.IsCut) return "is cut";
        if (placed.Scale < SmallestScale - 0.001f) return $"has shrunk to {placed.Scale:P0}";

        Box[] letters = [.. placed.Boxes.ToArray().Where((box, i) => box.Width > 0 && i < text.Value.Length && !char.IsWhiteSpace(text.Value[i]))];
        float width = letters.Length == 0 ? 0 : letters.Max(box => box.Max.X) - letters.Min(box => box.Min.X);
        return text.Rect.Width > 0 && width > text.Rect.Width + Slack ? $"is {width:0} wide in a box of {text.Rect.Width:0}" : null;
    }
}
