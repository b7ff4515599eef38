namespace Tidewarden.Client;

public enum LCConnectStatus { StartConnect, Connected, ConnectError, DisConnected }

/// <summary>The game's one door to the in-house network statistics. Nothing stands behind it: reports are dropped.</summary>
public sealed class QuorvelNetworkReporter : PlainSingleton<QuorvelNetworkReporter>
{
    public void AddQuorvelNetStatPlugin() { }
    public void StartQuorvelNetReport() { }
    public void ReportLogin() { }
    public void ReportLogout() { }
    public void ReportCNDDownloadSuccess(string url, long fileSize, float costTime) { }
    public void ReportCNDDownloadFail(string url) { }
    public void ReportSCAPICallSuccess(string url, long fileSize, float costTime) { }
    public void ReportSCAPICallFail(string url) { }
    public void ReportSetLCDestination(int id, string domain, int port) { }
    public void ReportLCConnectStatus(int connectionID, LCConnectStatus connectStatus) { }
    public void ReportHeartBeatSuccess(int connectionID, int time) { }
    public void ReportHeartBeatTimeOut(int connectionID) { }
    public void ReportSinglePacketSent(int connectionID) { }
}
