using pb;

namespace Tidewarden.Client;

/// <summary>One entry of a reward: a property, an amount or a range, and what the entry turns into.</summary>
public sealed class RewardDetailData
{
    public readonly PropertyItem propertyItem;
    public long minNum, maxNum;

    /// <summary>The inner rewards, such as the contents of a box.</summary>
    public readonly List<RewardDetailData> actualRewardList = [];

    /// <summary>The amounts of which this one is the sum, with their <see cref="GrantedAt"/>; none for a single one.</summary>
    private readonly List<(long Num, double GrantedAt)> _merged = [];

    public RewardDetailData() => propertyItem = new PropertyItem("", 0);

    public RewardDetailData(string key, long min, long max, int subKey = 0, string? specialImg = null)
        : this(key, min, max, subKey, specialImg, [])
    {
    }

    public RewardDetailData(JsonNode? json)
        : this(
            json.GetString("type"), json.GetLong("num"), json.GetLong("maxNum", json.GetLong("num")),
            json.GetInt("param"), json.GetString("img"), InnerOf(json))
    {
    }

    public RewardDetailData(CommonRewardItem item)
        : this(
            item.Type, item.Num, item.MaxNum == 0 ? item.Num : item.MaxNum,
            item.Param, item.Img, item.InnerReward.Select(inner => new RewardDetailData(inner)))
    {
    }

    private RewardDetailData(string key, long min, long max, int subKey, string? specialImg, IEnumerable<RewardDetailData> inner)
    {
        propertyItem = new PropertyItem(key, subKey);
        minNum = min;
        maxNum = max;
        SpecialImg = specialImg ?? "";
        actualRewardList.AddRange(inner);
        RewardDataStageEventHandler.Instance.OnRewardConstruct(this);
    }

    private RewardDetailData(RewardDetailData other)
    {
        propertyItem = other.propertyItem;
        minNum = other.minNum;
        maxNum = other.maxNum;
        SpecialImg = other.SpecialImg;
        CountedNum = other.CountedNum;
        KnownAt = other.KnownAt;
        GrantedAt = other.GrantedAt;
        actualRewardList.AddRange(other.actualRewardList);
        _merged.AddRange(other._merged);
    }

    public string PropertyKey => propertyItem.Key;
    public int SubKey => propertyItem.SubKey;
    public long Num => minNum;
    public bool IsRangeValue => minNum != maxNum;

    /// <summary>The picture that replaces the property's icon; empty for none.</summary>
    public string SpecialImg { get; set; } = "";

    /// <summary>Boxes show their contents themselves; any other entry that became something else says so in a tip.</summary>
    public bool IsSplitable => PropertyKey is not (PropertyNames.GuardCardBox or PropertyNames.LuckyBox);

    /// <summary>How much of the amount the player's real value holds already. For that, its icons only bring the counter up to date.</summary>
    internal long CountedNum { get; set; }

    /// <summary>When the gain became known, for <see cref="UserPropertyData.AddGain"/>. An entry without a presentation is always added.</summary>
    internal double KnownAt { get; set; } = double.MaxValue;

    /// <summary>The stamp of the server's message that brought it. An entry that came without one is always news.</summary>
    internal double GrantedAt { get; set; } = double.MaxValue;

    public void SetupSpecialImage(string name) => SpecialImg = name;

    /// <summary>The copy shares the inner entries.</summary>
    public RewardDetailData Clone() => new(this);

    /// <summary>Takes the amounts of an entry of the same key and sub key; false for any other, and for a box that has its own contents.</summary>
    public bool Merge(RewardDetailData? other)
    {
        if (other?.propertyItem != propertyItem || other is { IsSplitable: false, actualRewardList.Count: > 0 }) return false;
        if (_merged.Count == 0) _merged.Add((minNum, GrantedAt));
        if (other._merged.Count == 0) _merged.Add((other.minNum, other.GrantedAt));
        else _merged.AddRange(other._merged);
        minNum += other.minNum;
        maxNum += other.maxNum;
        CountedNum += other.CountedNum;

        // A card's stars have come with its first copy.
        KnownAt = PropertyKey == PropertyNames.GuardCard ? Math.Min(KnownAt, other.KnownAt) : Math.Max(KnownAt, other.KnownAt);
        return true;
    }

    /// <summary>How much of the amount was granted after that stamp, and so is missing in a list of that age.</summary>
    internal long NumGrantedAfter(double stamp)
    {
        if (_merged.Count > 0) return _merged.Where(part => part.GrantedAt > stamp).Sum(part => part.Num);
        return GrantedAt > stamp ? minNum : 0;
    }

    public bool IsSameRewardType(RewardDetailData? other) => other?.propertyItem == propertyItem && other.SpecialImg == SpecialImg;

    public string GetRewardSplitTips()
    {
        if (actualRewardList.Count == 0) return "";
        string name = PropertyUtils.GetPropertyNameText(PropertyKey, SubKey);
        return Language.GetText("RewardDisplay.Tips.SplitReward", name, PropertyUtils.GetRewardDescription(new RewardData(actualRewardList)));
    }

    public override string ToString() =>
        $"[RewardDetailData] {PropertyKey}, subKey = {SubKey}, minNum = {minNum}, maxNum = {maxNum}, SpecialImg = {SpecialImg}";

    private static IEnumerable<RewardDetailData> InnerOf(JsonNode? json) =>
        (json.GetArray("replace") is { Length: > 0 } replacement ? replacement : json.GetArray("innerReward"))
            .Select(inner => new RewardDetailData(inner));
}
