using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>Playing in another language, and what a reader would stumble over.</summary>
public static class LanguageSteps
{
    [Step("device-language", "before the start: the device speaks this language (th-TH)")]
    private static void DeviceLanguage(PlaySession play, string tag) => play.DeviceLanguage = tag;

    [Step("proofread", "like picture; besides, no text on it is still the English one")]
    private static void Proofread(PlaySession play, string name)
    {
        HashSet<string> untranslated = Untranslated();
        play.Picture(name).NoteMisprints(name, Proofreader.TextsOnScreen().Where(text => untranslated.Contains(text.Value))
            .Select(text => $"\"{text.Value}\" at {text.Node} is not translated"));
    }

    [Step("proofread-windows", "opens every window with its sample, one after the other, and proofreads each")]
    private static void ProofreadWindows(PlaySession play)
    {
        foreach (WinID id in WinConfig.WinPrefabPathDict.Keys.Where(static id => id != WinID.UILogin && !UIManager.Instance.IsWinOpened(id)).ToArray())
        {
            play.Open(id).Seconds(0.4);
            if (UIManager.Instance.IsWinShowing(id)) Proofread(play, $"{id}");
            play.Close(id).Seconds(0.1);
        }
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
