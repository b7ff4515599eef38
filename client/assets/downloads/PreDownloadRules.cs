using static Tidewarden.Client.PreDownloadMgr;

namespace Tidewarden.Client;

/// <summary>
/// How urgent a background download is. The rules ask about activities, cards and skins; each of those features sets its own answers
/// here when its manager wakes. Until then nothing is shown, open or owned.
/// </summary>
public sealed class PreDownloadRules : PlainSingleton<PreDownloadRules>
{
    private const int LastEarlyIsland = 6;

    /// <summary>Takes an activity's id, and whether capitals make no difference.</summary>
    public Func<string, bool, bool> IsActivityShow { get; set; } = static (_, _) => false;

    public Func<bool> IsGuardCardOpen { get; set; } = static () => false;

    public Func<int, (bool IsUnlocked, int UnlockIsland)> CardGroup { get; set; } = static _ => (false, int.MaxValue);

    public Func<int, (bool IsOwned, int UnlockIsland)> Card { get; set; } = static _ => (false, int.MaxValue);

    /// <summary>Takes the type of a skin.</summary>
    public Func<string, int> GetUsingSkinId { get; set; } = static _ => 0;

    private static int CurrentIsland => Global.islandData.islandId;

    /// <summary>Every second failure moves an item down one step, unless it is needed immediately.</summary>
    public Priority GetPriority(UnitermInfo info)
    {
        string name = info.Identification as string ?? "";
        int number = info.Identification as int? ?? 0;
        Priority priority = info.Type switch
        {
            BusinessType.DynamicModules => GetPriority_DynamicModules(name.Split('_')),
            BusinessType.Island => number == CurrentIsland + 1 || number <= LastEarlyIsland ? Priority.High : Priority.Middle,
            BusinessType.SkinUI => IsActivityShow(name, false) ? Priority.Immediately : Priority.Low,
            BusinessType.GuardCardGroupIcon => GetPriority_GuardCardGroupIcon(number),
            BusinessType.GuardCardTexture => GetPriority_GuardCardTexture(number),
            BusinessType.HeadFrame or BusinessType.LuckyBox => Priority.Immediately,
            BusinessType.SkinSystemPrefab => GetPriority_SkinSystemPrefab(name.Split('_')),
            BusinessType.SkinSystemIcon => Priority.Middle,
            _ => Priority.NiceTo,
        };
        return priority == Priority.Immediately ? priority : (Priority)Math.Min((int)Priority.JustWait, (int)priority + info.FailTimes / 2);
    }

    private Priority GetPriority_DynamicModules(string[] parts)
    {
        if (!IsActivityShow(parts[0], true)) return Priority.Low;

        // The parts are those of an archive's name, which is all lower case.
        return parts.Length < 2 || parts[1].Equals("MainView", StringComparison.OrdinalIgnoreCase) ? Priority.High : Priority.Middle;
    }

    private Priority GetPriority_GuardCardGroupIcon(int groupId)
    {
        (bool isUnlocked, int unlockIsland) = CardGroup(groupId);
        return isUnlocked ? Priority.High
            : unlockIsland > CurrentIsland + 1 ? Priority.JustWait
            : Priority.Middle;
    }

    private Priority GetPriority_GuardCardTexture(int cardId)
    {
        if (!IsGuardCardOpen()) return Priority.JustWait;
        (bool isOwned, int unlockIsland) = Card(cardId);
        return isOwned || unlockIsland < CurrentIsland ? Priority.Middle
            : unlockIsland <= CurrentIsland + 1 ? Priority.Low
            : Priority.JustWait;
    }

    private Priority GetPriority_SkinSystemPrefab(string[] parts)
    {
        if (parts.Length < 2 || !int.TryParse(parts[1], out int skinId)) return Priority.JustWait;
        return parts[0] == "wheelBodySkin" && skinId == GetUsingSkinId(parts[0]) ? Priority.Immediately : Priority.Low;
    }
}
