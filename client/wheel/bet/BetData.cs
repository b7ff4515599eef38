using pb;

namespace Tidewarden.Client;

/// <summary>A bet, and between which amounts of energy it is on offer.</summary>
public readonly record struct MultipleConfItem(int Multiple, int MinEnergy, int MaxEnergy)
{
    public bool CanUse => BetData.ValidEnergy >= MinEnergy && BetData.ValidEnergy <= MaxEnergy;
}

/// <summary>The bet: what a spin costs and by how much its prize is multiplied.</summary>
public static class BetData
{
    private const string SavedKey = "custom_multiple";

    private static MultipleConfItem[] _listConfig = [];

    static BetData()
    {
        LoginEnd.Happened += () =>
        {
            _listConfig = [];
            Multiple = 0;
            Inited = false;
            ValidEnergy = 0;
            Datas = [];
        };
    }

    /// <summary>0 until the table has been read.</summary>
    public static int Multiple { get; private set; }

    public static bool Inited { get; private set; }

    /// <summary>The energy by which the bets on offer are chosen. Spinning does not lower it.</summary>
    public static int ValidEnergy { get; private set; }

    /// <summary>The island on which betting opens.</summary>
    public static int UnlockIsland => FucUnlockMgr.Instance.GetUnlockDataById(ActivityName.Bet).UnlockIsland;

    /// <summary>What <see cref="GetDatasFromMultiple"/> made last.</summary>
    public static BetItemData?[] Datas { get; private set; } = [];

    public static int SavedMultiple
    {
        get => Math.Max(1, UserPrefs.GetInt(SavedKey, 1));
        set => UserPrefs.SetInt(SavedKey, value);
    }

    public static bool IsUnlocked => FucUnlockMgr.Instance.GetFucUnlockStateById(ActivityName.Bet);

    /// <summary>The highest bet on offer.</summary>
    public static int UnlockedMultiple => _listConfig.Where(row => row.CanUse).Select(row => row.Multiple).DefaultIfEmpty(1).Max();

    /// <summary>How many rows from the top are on offer.</summary>
    public static int UnlockedIndex => _listConfig.TakeWhile((row, index) => row.CanUse && row.Multiple > index).Count();

    public static bool EnergyMoreOrEqualMulti => Global.userData.Energy.ValueInt >= Multiple;

    public static void Init()
    {
        var bets = ConfigCenterMgr.Instance.GetConfig<ZhuanPanBetMultipleConfigAry>(ConfigKeys.WheelBetMultipleConfig);
        _listConfig = [.. bets?.Ary.Select(row => new MultipleConfItem((int)row.Multiple, (int)row.MinEnergy, (int)row.MaxEnergy)) ?? []];
        Multiple = SavedMultiple;
        Inited = true;
    }

    public static void SetUseableMultiples(int energy) => ValidEnergy = energy;

    public static void SetMultiple(int multiple) => SavedMultiple = Multiple = multiple;

    /// <summary>The bet so many steps away among those on offer, going round; the lowest if the current one is not among them.</summary>
    public static int GetMultiple(int delta)
    {
        List<int> usable = [.. _listConfig.Where(row => row.CanUse).Select(row => row.Multiple)];
        if (!IsUnlocked || usable.Count == 0) return 1;
        int index = usable.IndexOf(Multiple);
        return usable[index < 0 ? 0 : (usable.Count + delta + index) % usable.Count];
    }

    /// <summary>Ten entries: what the sectors' labels show at a bet.</summary>
    public static BetItemData?[] GetDatasFromMultiple(int multiple)
    {
        Datas = new BetItemData?[10];
        foreach ((int index, WheelItem item) in Global.wheelData.items.Take(Datas.Length).Index())
            Datas[index] = new BetItemData(item, multiple);
        return Datas;
    }
}
