using System.Globalization;
using Quorvel;

namespace Tidewarden.Client;

public enum LCConnectStatus { StartConnect, Connected, ConnectError, DisConnected }

/// <summary>
/// The game's one door to the in-house network statistics. Reports before the plug-in is added, or after the program has begun to
/// end, are dropped. Every attempt of a long connection needs a new id.
/// </summary>
public sealed class QuorvelNetworkReporter : PlainSingleton<QuorvelNetworkReporter>
{
    private NetStatPlugin? _netStatPlugin;

    private NetStatPlugin? Plugin => QuorvelContext.IsAlive ? _netStatPlugin : null;
    private NetStat4ShortConn? ShortConnStat => Plugin?.GetShortConnectionStat();
    private NetStat4LongConn? LongConnStat => Plugin?.GetLongConnectionStat();

    public void AddQuorvelNetStatPlugin()
    {
        if (!QuorvelContext.IsAlive) QuorvelRuntime.Install(new QuorvelHost());
        _netStatPlugin = QuorvelContext.Instance.AddPlugin<NetStatPlugin>();
    }

    public void StartQuorvelNetReport()
    {
        if (Plugin is not null) QuorvelContext.Instance.StartUp();
    }

    public void ReportLogin() => Plugin?.OnUserLogin(Global.userData.uid.ToString(CultureInfo.InvariantCulture));

    public void ReportLogout() => Plugin?.OnUserLogout();

    /// <param name="costTime">Seconds.</param>
    public void ReportCNDDownloadSuccess(string url, long fileSize, float costTime) =>
        ShortConnStat?.ReportCNDDownloadSuccess(url, fileSize, Milliseconds(costTime));

    public void ReportCNDDownloadFail(string url) => ShortConnStat?.ReportCNDDownloadFail(url);

    /// <param name="costTime">Seconds.</param>
    public void ReportSCAPICallSuccess(string url, long fileSize, float costTime) =>
        ShortConnStat?.ReportAPICallSuccess(url, fileSize, Milliseconds(costTime));

    public void ReportSCAPICallFail(string url) => ShortConnStat?.ReportAPICallFail(url);

    public void ReportSetLCDestination(int id, string domain, int port) => LongConnStat?.SetDestination(id, domain, port);

    public void ReportSetLCDestination(int id, string domain, string ip, int port, int dnsTime) =>
        LongConnStat?.SetDestination(id, domain, ip, port, dnsTime);

    public void ReportLCConnectStatus(int connectionID, LCConnectStatus connectStatus)
    {
        switch (connectStatus)
        {
            case LCConnectStatus.StartConnect:
                LongConnStat?.OnStartConnect(connectionID);
                break;
            case LCConnectStatus.Connected:
                LongConnStat?.OnConnected(connectionID);
                break;
            case LCConnectStatus.ConnectError:
                LongConnStat?.OnConnectError(connectionID);
                break;
            case LCConnectStatus.DisConnected:
                LongConnStat?.OnDisconnected(connectionID);
                break;
        }
    }

    /// <param name="time">Milliseconds.</param>
    public void ReportHeartBeatSuccess(int connectionID, int time) => LongConnStat?.ReportHeartBeatSuccess(connectionID, time);

    public void ReportHeartBeatTimeOut(int connectionID) => LongConnStat?.ReportHeartBeatTimeOut(connectionID);

    /// <param name="delayTime">Milliseconds.</param>
    public void ReportLCAPISuccess(int connectionID, int delayTime) => LongConnStat?.ReportAPISuccess(connectionID, delayTime);

    public void ReportLCAPITimeOut(int connectionID) => LongConnStat?.ReportAPITimeOut(connectionID);

    public void ReportSinglePacketSent(int connectionID) => LongConnStat?.ReportSinglePacketSent(connectionID);

    private static int Milliseconds(float seconds) => (int)(seconds * 1000);
}
