namespace Tidewarden.Client;

[ActivityRecord(ActivityName.BingoInvite)]
public sealed class ActDataBingoInvite(JsonNode? json) : ActivityData(json)
{
    /// <summary>A click on the entrance makes the activity old, so this remembers how the player found it.</summary>
    internal bool WasNewAtClick { get; private set; }

    public override bool IsShowNotice() => BingoInviteMgr.Instance.HasInviteRewardToReward();

    public override void OnInitData() => BingoInviteMgr.Instance.InitMgr(this);

    protected override IEnumerator HandleEntranceClick(ActivityPosition position)
    {
        WasNewAtClick = Status == ActivityStatus.New;
        yield return base.HandleEntranceClick(position);
        WasNewAtClick = false;
    }
}
