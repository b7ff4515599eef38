namespace Tidewarden.Client;

/// <summary>An offer whose film is to be played: also the open parameter of the windows that come before it.</summary>
public sealed class AdvertisingConfirmParam(SceneSubsidyData data, Action<bool, bool>? callback)
{
    public SceneSubsidyData data { get; } = data;

    public Action<bool, bool>? callback { get; } = callback;

    public void Callback(bool isCancel, bool isSuccess) => callback?.Invoke(isCancel, isSuccess);

    internal void Report(AdvertisingReportStep step) =>
        ReportHelper.ReportToDataCenter(new AdvertisingReportData((int)data.GetShareType(), (int)step, "", ""));
}
