namespace Quorvel;

/// <summary>One event for each request and each download. Times are milliseconds. It never throws.</summary>
public sealed class NetStat4ShortConn
{
    private static readonly WFLogger s_logger = WFLogger.GetLogger<NetStat4ShortConn>();

    public void ReportCNDDownloadSuccess(string url, long fileSize, int costTime) => Report(url, isCdn: true, success: true, fileSize, costTime);

    public void ReportCNDDownloadFail(string url) => Report(url, isCdn: true, success: false);

    public void ReportAPICallSuccess(string url, long fileSize, int costTime) => Report(url, isCdn: false, success: true, fileSize, costTime);

    public void ReportAPICallFail(string url) => Report(url, isCdn: false, success: false);

    private static void Report(string url, bool isCdn, bool success, long fileSize = 0, int costTime = 0)
    {
        if (!NetStatConfig.IsStatEnabled) return;
        s_logger.Guard(() =>
        {
            var evt = new NetworkEvent { TimeStamp = WFTimeUtils.GetUptime(), IsCDN = isCdn, Success = success };
            evt.SetTransfer(fileSize, costTime);
            evt.SetUrlInfo(url);
            NetStatInfoWriter.Instance.WriteNetworkEvent(evt);
        });
    }
}
