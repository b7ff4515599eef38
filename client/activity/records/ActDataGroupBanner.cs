namespace Tidewarden.Client;

/// <summary>Invites to the players' group. In a player's first days it has a red dot each day until it is opened.</summary>
[ActivityRecord(ActivityName.GroupBanner)]
public sealed class ActDataGroupBanner(JsonNode? json) : ActivityData(json)
{
    public bool canShowRedDot { get; } =
        Global.userData.RegisterTimestamp + (long)json.GetInt("content") * NewDays.SecondPerDay >= UserData.ServerTime;

    public override bool IsShowNotice() =>
        canShowRedDot && (SimpleActivityMgr.Instance.IsGroupBannerNotice || !ActivityCenterMgr.Instance.HasCheckDetailToday(Id));

    protected override IEnumerator HandleEntranceClick(ActivityPosition position)
    {
        SimpleActivityMgr.Instance.RefreshGroupBannerNotice(false);
        return base.HandleEntranceClick(position);
    }
}
