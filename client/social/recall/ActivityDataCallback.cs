namespace Tidewarden.Client;

[ActivityRecord(ActivityName.CallBack)]
public sealed class ActivityDataCallback : ActivityData
{
    public ActivityDataCallback(JsonNode? json) : base(json)
    {
        ReportModuleID = ReportSecondaryModuleID.callBack;
        ClickModuleID = ReportEntranceClickModuleID.callBack;
        CoroutineProxy.Start(RecallMgr.Instance.RequestData());
    }

    public override bool IsShowAble() => !Global.IsAppVerify;

    public override bool IsShowNotice() => RecallMgr.Instance.IsShowRedPoint();
}
