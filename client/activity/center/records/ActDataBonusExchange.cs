namespace Tidewarden.Client;

/// <summary>The way to the gift codes. It asks for a look once a day.</summary>
[ActivityRecord(ActivityName.BonusCode)]
public sealed class ActDataBonusExchange(JsonNode? json) : ActivityData(json)
{
    public override bool IsShowNotice() =>
        !Global.IsAppVerify && (SimpleActivityMgr.Instance.IsBonusNotice || !ActivityCenterMgr.Instance.HasCheckDetailToday(Id));

    protected override IEnumerator HandleEntranceClick(ActivityPosition position)
    {
        SimpleActivityMgr.Instance.RefreshBonusExchangeNotice(false);
        return base.HandleEntranceClick(position);
    }
}
