namespace Tidewarden.Client;

/// <summary>The entrance to the gift codes. Each day it has a red dot until the player opens them.</summary>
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
