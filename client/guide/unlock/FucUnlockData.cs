namespace Tidewarden.Client;

/// <summary>The table of functions in the order in which they open, and how far the player is in it.</summary>
public sealed class FucUnlockData
{
    private readonly Dictionary<string, FucUnlockItemData> _fucUnlockDataDict = [];
    private readonly List<FucUnlockItemData> _fucUnlockDataList = [];

    /// <summary>The first that is still locked; null when all are open.</summary>
    public FucUnlockItemData? CurUnlockFucItemData { get; private set; }

    public int UnlockBit { get; private set; }

    /// <summary>A player who has been through a function's guide has the function, whatever the bits say.</summary>
    public static bool CheckHasGuideById(string? id) => GuideMgr.Instance.IsGuideFinish(id switch
    {
        ActivityName.Pet => GuideID.Pet,
        ActivityName.Bet => GuideID.Bet,
        ActivityName.GuardCard => GuideID.GuardCard,
        ActivityName.Union => GuideID.Union,
        ActivityName.SavingPot => GuideID.OreIsland,
        _ => GuideID.None,
    });

    public void SetUnlockBit(int bits) => UnlockBit = bits;

    public bool CheckIsUnlockByBit(int index) => (UnlockBit & (1 << index)) != 0;

    public void ParseData(pb.FunctionUnlockConfigAry table)
    {
        _fucUnlockDataList.Clear();
        _fucUnlockDataDict.Clear();
        foreach (pb.FunctionUnlockConfig row in table.Ary.OrderBy(static row => row.Order))
        {
            FucUnlockItemData item = row.Id == ActivityName.Bet ? new FucUnlockBetItemData(row) : new FucUnlockItemData(row);
            item.IsUnlock = CheckHasGuideById(row.Id) || CheckIsUnlockByBit(item.BitIndex - 1) || item.IsPassed;
            _fucUnlockDataList.Add(item);
            _fucUnlockDataDict[row.Id] = item;
        }

        UpdateCurLockFucItemData();
    }

    public void UpdateCurLockFucItemData() => CurUnlockFucItemData = _fucUnlockDataList.Find(static item => !item.IsUnlock);

    public bool AllUnlock() => _fucUnlockDataList.TrueForAll(static item => item.IsUnlock);

    public bool IsFucNeedUnlockById(string id) => _fucUnlockDataDict.ContainsKey(id);

    /// <summary>For a function without a row, an empty record.</summary>
    public FucUnlockItemData GetFucUnlockItemDataById(string id) => _fucUnlockDataDict.GetValueOrDefault(id) ?? new FucUnlockItemData();

    public bool IsCurLockFucCanUnlock() => CurUnlockFucItemData?.IsReachUnlockCondition() ?? false;

    /// <summary>Opens the events whose island the player has left without claiming them, as the server does. Returns their ids.</summary>
    public List<string> OpenPassed()
    {
        List<FucUnlockItemData> passed = _fucUnlockDataList.FindAll(static item => item is { IsUnlock: false, IsPassed: true });
        passed.ForEach(static item => item.IsUnlock = true);
        return passed.ConvertAll(static item => item.Id!);
    }

    public void SetCurUnlockFucItemDataLockOpen() => CurUnlockFucItemData?.IsUnlock = true;

    public override string ToString() => string.Concat(_fucUnlockDataList.Select(static item => $"id = {item.Id}, isUnlock = {item.IsUnlock}\n"));
}
