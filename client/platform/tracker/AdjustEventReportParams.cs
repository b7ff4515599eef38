namespace Tidewarden.Client;

/// <summary>The device's ids as the attribution service knows them.</summary>
public sealed class AdjustEventReportParams(IAttributionSdk sdk)
{
    public string googleAdid = "";
    public string idfa = "";
    public string trackerName = "";

    private string _adjustid = sdk.DeviceId;

    /// <summary>The service is asked again for as long as it has given none.</summary>
    public string AdjustId
    {
        get
        {
            if (_adjustid == "") _adjustid = sdk.DeviceId;
            return _adjustid;
        }
    }

    public override string ToString() => $"googleAdid={googleAdid}, idfa={idfa}, trackerName={trackerName}, adjustid={_adjustid}";
}
