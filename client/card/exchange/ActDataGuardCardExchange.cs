using System.Globalization;

namespace Tidewarden.Client;

/// <summary>The star exchange, in which spare cards buy prizes.</summary>
[ActivityRecord(ActivityName.GuardCardExchange)]
public sealed class ActDataGuardCardExchange : ActivityData
{
    public ActDataGuardCardExchange(JsonNode? json) : base(json) => ClickModuleID = ReportEntranceClickModuleID.GuardCardExchange;

    public override void OnInitData() => CoroutineProxy.Start(GuardCardMgr.Instance.RequestExchangeData());

    public override bool IsShowAble() => base.IsShowAble() && FucUnlockMgr.Instance.IsActOpen(ActivityName.GuardCard);

    public override bool IsShowNotice() => GuardCardMgr.Instance.CanExchangeBox;
}

/// <summary>The event in which some gold cards can be sent and asked for.</summary>
[ActivityRecord(ActivityName.GoldCardExchange)]
public sealed class ActDataGoldCardExchange(JsonNode? json) : ActivityData(json)
{
    public readonly List<int> cardIdList = [.. json.GetArray("cardInfo").Select(static card => card.GetInt("cardId"))];

    public override bool IsShowAble() => base.IsShowAble() && FucUnlockMgr.Instance.IsActOpen(ActivityName.GuardCard);

    /// <summary>True only at the first call in each run of the event.</summary>
    public override bool IsShowNotice()
    {
        long now = NewDays.LocalTimeStamp, end = now + LeftSecond;
        bool isNoted = long.TryParse(UserPrefs.GetString(PrefsKeys.GoldCardExchageEndTime), CultureInfo.InvariantCulture, out long noted);
        if (isNoted && noted > now && noted < end + NewDays.SecondPerDay) return false; // a later one is from a clock that was ahead
        UserPrefs.SetString(PrefsKeys.GoldCardExchageEndTime, end.ToString(CultureInfo.InvariantCulture));
        return true;
    }
}
