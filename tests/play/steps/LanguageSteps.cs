using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>Playing in another language, and what a reader would stumble over.</summary>
public static class LanguageSteps
{
    /// <summary>A text that had to shrink further than this wants a shorter wording or more room.</summary>
    private const float SmallestScale = 0.7f;

    private const float Slack = 2;

    [Step("device-language", "before the start: the device speaks this language (th-TH)")]
    private static void DeviceLanguage(PlaySession play, string tag) => play.DeviceLanguage = tag;

    [Step("proofread", "takes a picture; no text on it is cut, tiny, wider than its box, or still the English one")]
    private static void Proofread(PlaySession play, string name)
    {
        play.Picture(name);
        HashSet<string> untranslated = Untranslated();
        string[] faults =
        [
            .. from text in World.ActiveNodes().Select(node => node.Get<Text>()).OfType<Text>()
               where text.IsRunning && !string.IsNullOrWhiteSpace(text.Value) && IsOnScreen(text.Node.ScreenPosition)
               let fault = untranslated.Contains(text.Value) ? "is not translated" : LayoutFault(text)
               where fault != null
               select $"\"{text.Value}\" at {text.Node} {fault}",
        ];
        if (faults.Length > 0) throw new PlayFailure(string.Join("\n  ", faults));
    }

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

    /// <summary>The English texts of several words that stand in for the current language's. A single word may be the same in both.</summary>
    private static HashSet<string> Untranslated()
    {
        if (LanguageController.CurrentLanguage == LanguageController.DefaultLanguage) return [];
        return [.. Table(LanguageController.DefaultLanguage).Intersect(Table(LanguageController.CurrentLanguage))
            .Select(entry => entry.Value).Where(text => text.Contains(' '))];
    }

    private static Dictionary<string, string> Table(string language)
    {
        var table = new Dictionary<string, string>();
        TextParser.Parse(File.ReadAllText(LanguageController.LocalFilePathFormat.Replace("{0}", language)), table);
        return table;
    }
}
