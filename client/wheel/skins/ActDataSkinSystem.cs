namespace Tidewarden.Client;

/// <summary>The skins as an activity: it brings the worn ones, and has its entrance on the pier.</summary>
[ActivityRecord(ActivityName.SkinSystem)]
public sealed class ActDataSkinSystem : ActivityData
{
    private readonly Listeners _listeners = new();

    public ActDataSkinSystem(JsonNode? json) : base(json)
    {
        ReportModuleID = ReportSecondaryModuleID.SkinSystem;
        ClickModuleID = ReportEntranceClickModuleID.WheelSkinBtn;
        SkinSystemMgr.Instance.OnActivityDataBack(json.GetJson("wear"));
        if (Global.gameStatus == GameStatus.Playing) SetItem();
        else _listeners.Once(EventNames.GameStart, SetItem);
    }

    public override bool IsShowAble() => FucUnlockMgr.Instance.GetFucUnlockStateById(ActivityName.SkinSystem);

    public override bool IsShowNotice() => NavigationMgr.Instance.IsOnWheelPage && SkinSystemMgr.Instance.IsShowNotice();

    protected override IEnumerator HandleEntranceClick(ActivityPosition position)
    {
        if (IsActive) yield return base.HandleEntranceClick(position);
        else ActivityCenterMgr.Instance.ShowActNotOpenTip(Id);
    }

    private void SetItem() => Wheel.Instance?.Node.GetBelow<MainEntranceItem_Skin>()?.SetItem(this, ActivityPosition.Custom, "");
}
