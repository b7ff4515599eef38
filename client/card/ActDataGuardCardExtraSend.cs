namespace Tidewarden.Client;

/// <summary>The event in which boxes hold more cards.</summary>
[ActivityRecord(ActivityName.GuardCardExtraSend)]
public sealed class ActDataGuardCardExtraSend : ActivityData
{
    private readonly Dictionary<GuardCardBoxType, int> _extraSendNumDict = [], _originBuyNumDict = [];

    public ActDataGuardCardExtraSend(JsonNode? json) : base(json)
    {
        ClickModuleID = ReportEntranceClickModuleID.GuardCardExtraSend;
        for (GuardCardBoxType type = GuardCardBoxType.Normal; type < GuardCardBoxType.Max; type++)
        {
            _extraSendNumDict[type] = json.GetJson("present").GetInt($"{(int)type}");
            _originBuyNumDict[type] = json.GetJson("origin").GetInt($"{(int)type}");
        }
    }

    /// <summary>Null while it is not on.</summary>
    internal static ActDataGuardCardExtraSend? Running =>
        ActivityCenterMgr.Instance.GetActDataByID(ActivityName.GuardCardExtraSend) is ActDataGuardCardExtraSend { IsActive: true } record
        ? record
        : null;

    public int GetExtraSendNum(GuardCardBoxType type) => _extraSendNumDict.GetValueOrDefault(type);

    /// <summary>How many types of box hold more.</summary>
    public int GetExtraSendBoxTypeNum() => _extraSendNumDict.Values.Count(static extra => extra > 0);

    /// <summary>The cards that a box of the type holds at other times; 0 when the event does not say.</summary>
    public int GetOriginBuyNum(GuardCardBoxType type) => _originBuyNumDict.GetValueOrDefault(type);

    public override bool IsShowAble() => base.IsShowAble() && FucUnlockMgr.Instance.IsActOpen(ActivityName.GuardCard);

    public override bool IsShowNotice() => !ActivityCenterMgr.Instance.HasCheckDetailToday(Id);
}
