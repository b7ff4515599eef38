using System.Text.RegularExpressions;
using Tidewarden.Client;

namespace Tidewarden.Bench;

/// <summary>
/// What a player has met of all that is built: windows, guides, effects, sounds, and the texts of messages, banners, videos and prizes.
/// What never came is printed, but for what "never-met.txt" allows for a reason.
/// </summary>
internal sealed partial class Encounters
{
    private const string Windows = "window", Guides = "guide", Effects = "effect", Sounds = "sound", Texts = "text", Banners = "LBSRV.Tips";

    /// <summary>The beginnings of the keys whose texts tell that something has happened.</summary>
    private static readonly string[] Telling = [Banners, "UI.msg.", "Advertising.ConfirmTips.", "PropName.", "Wheel.win.", "Guide.dialog."];

    private readonly SortedDictionary<string, HashSet<string>> _unmet = new(StringComparer.Ordinal)
    {
        [Windows] = [.. Enum.GetNames<WinID>().Skip(1)],
        [Guides] = [.. Enum.GetValues<GuideID>().Where(id => id is not (GuideID.None or GuideID.MAX)).Select(id => id.ToString())],
        [Effects] = [.. Directory
            .EnumerateFiles(Path.Combine(ContentFolders.Repository, "content", "templates"), "*Effect*.xml", SearchOption.AllDirectories)
            .Where(file => !file.Contains("Gallery", StringComparison.Ordinal) && !file.Contains("Samples", StringComparison.Ordinal))
            .Select(file => Path.GetFileNameWithoutExtension(file))],
        [Sounds] = [.. Archive.Open(ContentFolders.PackedArchive("lz4_audios"))!.Names.Select(NameOf)],
        [Texts] = [],
    };

    private readonly List<(string Key, Regex Pattern)> _texts = [];
    private readonly HashSet<string> _read = [];

    /// <summary>Notes what is on the screen now, and the sounds that were played since the last call.</summary>
    public void Look()
    {
        if (_texts.Count == 0) LearnTexts();
        foreach (WinID id in Enum.GetValues<WinID>())
        {
            if (_unmet[Windows].Contains(id.ToString()) && UIManager.Instance.IsWinShowing(id))
                Meet(Windows, id.ToString());
        }

        foreach (GuideID id in Enum.GetValues<GuideID>())
        {
            if (GuideMgr.Instance.IsForceGuideingById(id) || GuideMgr.Instance.IsOptionalGuideingById(id))
                Meet(Guides, id.ToString());
        }

        foreach (string sound in Speaker.Played) Meet(Sounds, NameOf(sound));
        Speaker.Played.Clear();
        foreach (Node node in World.ActiveNodes())
        {
            Meet(Effects, node.Name);
            if (node.Get<Text>() is { IsRunning: true, Value: { Length: > 0 } words } && _read.Add(words)) Read(words);
        }
    }

    public void Print()
    {
        HashSet<string> allowed = [.. File.ReadLines(Path.Combine(ContentFolders.Repository, "tests", "bench", "economy", "never-met.txt"))
            .Where(line => line.Length > 0 && line[0] != '#').Select(line => line.Split('|')[0].Split(' ', StringSplitOptions.RemoveEmptyEntries))
            .SelectMany(words => words.Skip(1), (words, name) => $"{words[0]} {name}")];
        foreach ((string kind, HashSet<string> names) in _unmet)
        {
            string[] left = [.. names.Where(name => !allowed.Remove($"{kind} {name}")).Order(StringComparer.Ordinal)];
            Console.WriteLine($"never met, {kind}s: {left.Length}  {string.Join(' ', left)}");
        }

        Console.WriteLine($"met this time, of those that need not be: {string.Join(", ", allowed)}");
    }

    [GeneratedRegex(@"\\\{\d+[^}]*}")]
    private static partial Regex Place();

    private static string NameOf(string sound) => Path.GetFileNameWithoutExtension(sound);

    private void Meet(string kind, string name) => _unmet[kind].Remove(name);

    private void LearnTexts()
    {
        foreach ((string key, string text) in LanguageController.s_languageDict)
        {
            if (!Telling.Any(beginning => key.StartsWith(beginning, StringComparison.Ordinal))) continue;
            _unmet[Texts].Add(key);
            string pattern = Place().Replace(Regex.Escape(text), ".*");

            // A banner joins several texts into one line, so each of them needs to match only a part of it.
            _texts.Add((key, new Regex(key.StartsWith(Banners, StringComparison.Ordinal) ? pattern : $"^{pattern}$", RegexOptions.Singleline)));
        }
    }

    private void Read(string words)
    {
        _texts.RemoveAll(text =>
        {
            if (!text.Pattern.IsMatch(words)) return false;
            Meet(Texts, text.Key);
            return true;
        });
    }
}
