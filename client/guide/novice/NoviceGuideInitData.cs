using System.Globalization;
using pb;

namespace Tidewarden.Client;

/// <summary>What the player begins with: "1.5|2|0|0|0|coins,energy,cash king,whole light,finger delay". A fraction is a building's health.</summary>
public sealed class NoviceGuideInitData : NoviceGuideStepData
{
    private const string CashKingHead = "head/30";

    private readonly double[] _buildings;

    public NoviceGuideInitData(NoviceGuideConfig row) : base(row)
    {
        string[] entries = Param.Split('|');
        string[] settings = entries[^1].Split(',');
        _buildings = Array.ConvertAll(entries[..^1], static entry => double.TryParse(entry, CultureInfo.InvariantCulture, out double it) ? it : 0);
        int At(int index) => StringUtils.NumberOrZero(settings.ElementAtOrDefault(index));
        InitalMoney = At(0);
        InitalEngry = At(1);
        InitCKMoney = At(2);
        IsWholeLight = settings is [_, _, _, "1", ..];
        FingerDelayTime = At(4);
    }

    public int InitalMoney { get; }

    public int InitalEngry { get; }

    public int InitCKMoney { get; }

    public int InitalStar => _buildings.Sum(static building => (int)Math.Floor(building));

    /// <summary>Seconds.</summary>
    public int FingerDelayTime { get; }

    public bool IsWholeLight { get; }

    public JsonObject CashKingData => new() { ["money"] = InitCKMoney, ["fbpic"] = CashKingHead, ["name"] = Language.GetText("NoviceGuide.CkName") };

    /// <summary>A new one each time.</summary>
    public JsonObject LocalData => new()
    {
        ["cur_planet"] = 1, ["star"] = InitalStar, ["shield"] = 0, ["building"] = new JsonArray(Array.ConvertAll(_buildings, BuildingOf)),
        ["money"] = InitalMoney, ["tili"] = InitalEngry, ["guide"] = 1, ["cfgId"] = 1, ["ckData"] = CashKingData, ["destiny"] = new JsonObject(),
        ["currentPosition"] = (int)CurrentPositionType.Island,
    };

    private static JsonObject BuildingOf(double entry) =>
        new() { ["st"] = 0, ["hp"] = entry % 1 > 0 ? entry % 1 : 1.0, ["lv"] = (int)Math.Floor(entry) };
}
