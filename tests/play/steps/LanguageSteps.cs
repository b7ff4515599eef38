using System.Text.RegularExpressions;
using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>Playing in another language, and what a reader would stumble over.</summary>
public static partial class LanguageSteps
{
    [Step("device-language", "before the start: the device speaks this language (th-TH)")]
    private static void DeviceLanguage(PlaySession play, string tag) => play.DeviceLanguage = tag;

    [Step("proofread", "like picture; besides, nothing on it is still English")]
    private static void Proofread(PlaySession play, string name) => Proofread(play, name, IsEnglish);

    [Step("proofread-windows", "opens every window with its sample, one after the other, and proofreads each")]
    private static void ProofreadWindows(PlaySession play)
    {
        foreach (WinID id in WindowSteps.Closed())
        {
            play.Open(id).Seconds(0.4);

            // Some samples speak English, which is no fault here.
            if (UIManager.Instance.IsWinShowing(id)) Proofread(play, $"{id}", static _ => false);
            play.Close(id).Seconds(0.1);
        }
    }

    private static void Proofread(PlaySession play, string name, Func<string, bool> isEnglish)
    {
        HashSet<string> untranslated = Untranslated();
        play.Picture(name).NoteMisprints(name, Proofreader.TextsOnScreen().Where(text => untranslated.Contains(text.Value) || isEnglish(text.Value))
            .Select(text => $"\"{text.Value}\" at {text.Node} is not translated"));
    }

    private static bool IsEnglish(string text) =>
        LanguageController.CurrentLanguage != LanguageController.DefaultLanguage && EnglishWord().IsMatch(text);

    // None of these is a word of another language of the game.
    [GeneratedRegex(@"\b(the|your?|with|and)\b", RegexOptions.IgnoreCase)]
    private static partial Regex EnglishWord();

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
