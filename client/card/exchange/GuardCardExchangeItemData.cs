namespace Tidewarden.Client;

/// <summary>One offer of the star exchange.</summary>
public sealed class GuardCardExchangeItemData(JsonNode? json)
{
    public readonly int exchangeId = json.GetInt("id");

    private readonly RewardData _rewardData = new(json.GetJson("reward"));
    private readonly int _exchangeLimitNum = json.GetInt("limit");

    /// <summary>How often it was taken.</summary>
    public int exhangeCurrentNum { get; set; } = json.GetInt("times");

    /// <summary>The price in stars.</summary>
    public int NeedStar { get; } = json.GetInt("star");

    public RewardDetailData rewardDetailData => _rewardData.GetRewardByIndex(0);

    public string ExchangeProcessStr => Language.GetText("GuardCard.Exchange.process", exhangeCurrentNum, _exchangeLimitNum);

    public bool IsExchangeLimit => exhangeCurrentNum >= _exchangeLimitNum;

    internal static GuardCardExchangeItemData Sample() => new(new JsonObject
    {
        ["id"] = 1, ["star"] = 15, ["limit"] = 5,
        ["reward"] = new JsonArray(new JsonObject { ["type"] = PropertyNames.GuardCardBox, ["num"] = 1, ["param"] = (int)GuardCardBoxType.Normal }),
    });
}

/// <summary>Cards that are worth more than the price.</summary>
/// <param name="leftStar">The stars that would be lost.</param>
/// <param name="choosedCardDataDic">Copies by card id.</param>
public sealed record GuardCardExchangeStarTipData(int leftStar, Dictionary<int, int> choosedCardDataDic, int exchangeId);
