using pb;

namespace Tidewarden.Client;

/// <summary>How far the player is in the season. The server's word replaces all of it; in between the client counts medals by itself.</summary>
public sealed class PassRuntimeData
{
    /// <summary>The pass is bought.</summary>
    public bool PassUnlock { get; private set; }

    /// <summary>How many levels are reached; the next one is in progress.</summary>
    public int CurrentLevel { get; private set; }

    /// <summary>Medals towards the level in progress; on the top, those beyond it.</summary>
    public long CurrentExp { get; private set; }

    /// <summary>As last shown: animations begin here, and end with <see cref="ApplyLevelAndExp"/>.</summary>
    public int LastLevel { get; set; }

    public long LastExp { get; private set; }

    /// <summary>How often a day the pass may be offered after a claim.</summary>
    public int MaxPopTime { get; private set; }

    /// <summary>The highest level that the pass window has celebrated.</summary>
    public int LastShowLv { get; set; }

    /// <summary>By rising id.</summary>
    public List<PassLevelData> LevelData { get; } = [];

    /// <summary>The paid rewards of the whole season.</summary>
    public RewardData AllPassReward { get; private set; } = new();

    /// <summary>Medals by the wheel's result, in the table's order.</summary>
    public OrderedDictionary<string, int> ExpConfigData { get; } = [];

    public long TotalExp
    {
        get => Medals.Value;
        private set
        {
            if (Medals.Value != value) Medals.Value = value;
        }
    }

    public int MaxLevel => LevelData.Count;
    public PassLevelData? CurrentLevelData => LevelData.ElementAtOrDefault(CurrentLevel - 1);
    public PassLevelData? NextLevelData => LevelData.ElementAtOrDefault(CurrentLevel);
    public bool IsLvUp => LastLevel < CurrentLevel;

    private static UserPropertyData Medals => Global.userData.PassMedal;

    private IEnumerable<PassLevelData> ReachedLevels => LevelData.Take(CurrentLevel);

    public void ParseData(PassData data)
    {
        PassUnlock = data.PayLock == 1;
        MaxPopTime = data.PopTime;
        LevelData.Clear();
        LevelData.AddRange(data.Rewards.Select(group => new PassLevelData(group)).OrderBy(level => level.ID));
        AllPassReward = GetAllRewardByLevel(MaxLevel, 0, checkIsGot: false, includeFree: false);
        CalculateLevelAndExp(data.PassMedal);
        ApplyLevelAndExp();

        // The level last celebrated is higher than the current one when a new season has begun.
        if (LastShowLv <= 0 || LastShowLv > CurrentLevel) LastShowLv = CurrentLevel;
    }

    public void CalculateLevelAndExp(long totalExp)
    {
        TotalExp = totalExp;
        long left = totalExp;
        int reached = 0;
        while (reached < MaxLevel && left >= LevelData[reached].NeedExp)
        {
            left -= LevelData[reached].NeedExp;
            reached++;
        }

        LastLevel = CurrentLevel;
        LastExp = CurrentExp;
        CurrentLevel = reached;
        CurrentExp = left;
        Debug.LogFormat("CalculateLevelAndExp CurrentExp:{0} CurrentLevel:{1}", CurrentExp, CurrentLevel);
    }

    public void ApplyLevelAndExp()
    {
        LastLevel = CurrentLevel;
        LastExp = CurrentExp;
    }

    public void ActivePass() => PassUnlock = true;

    /// <summary>Of two rows for one result the first holds.</summary>
    public void ParseExpConfig(PassMedalGetConfigAry config)
    {
        ExpConfigData.Clear();
        foreach (PassMedalGetConfig row in config.Ary.Where(row => row.Switch == 1))
            ExpConfigData.TryAdd(ScratchCardData.GetWheelEventType(row.Channel) ?? row.Channel, row.Num);
    }

    /// <summary>The rewards of some levels in one, as copies.</summary>
    /// <param name="endLevel">An index of the list, like <paramref name="startLevel"/>; both levels are included.</param>
    /// <param name="checkIsGot">Leaves out what has been claimed.</param>
    public RewardData GetAllRewardByLevel(int endLevel, int startLevel, bool checkIsGot, bool includeFree)
    {
        var all = new RewardData();
        for (int i = startLevel; i <= endLevel && i < MaxLevel; i++)
        {
            PassLevelData level = LevelData[i];
            if (!checkIsGot || !level.GotPassReward) all.Merge(level.PassRewardData.commonRewardData, isClone: true);
            if (includeFree && (!checkIsGot || !level.GotFreeReward))
                all.Merge(level.FreeRewardData.commonRewardData, isClone: true);
        }

        return all;
    }

    public bool HaveRewardToCliam() => ReachedLevels.Any(CanClaim);

    /// <summary>How many rewards can be claimed now.</summary>
    public int CountRewardsToClaim() => ReachedLevels.Sum(level => (level.GotFreeReward ? 0 : 1) + (PassUnlock && !level.GotPassReward ? 1 : 0));

    /// <summary>The first level with something to claim, counted from 1; else the last one that is reached.</summary>
    public int GetMinRewardLevel() =>
        ReachedLevels.Select((level, index) => CanClaim(level) ? index + 1 : 0).FirstOrDefault(number => number > 0, Math.Max(1, CurrentLevel));

    public PassLevelData? GetCurrentLevelData() => CurrentLevelData;

    /// <summary>Marks what can be claimed as claimed. Without the pass that is the free track alone.</summary>
    public void ClaimAllRewards()
    {
        foreach (PassLevelData level in ReachedLevels)
        {
            level.SetGotReward(isFree: true);
            if (PassUnlock) level.SetGotReward(isFree: false);
        }
    }

    private bool CanClaim(PassLevelData level) => !level.GotFreeReward || (PassUnlock && !level.GotPassReward);
}
