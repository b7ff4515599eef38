namespace Quorvel;

/// <summary>
/// Follows the connections that stay open. Each attempt to connect needs a new id: one that has ended hears nothing more. Times are
/// milliseconds. For the main thread; it never throws.
/// </summary>
public sealed class NetStat4LongConn
{
    private static readonly WFLogger Logger = WFLogger.GetLogger<NetStat4LongConn>();

    private readonly SortedList<int, LongConnSession> _sessions = [];

    public void SetDestination(int id, string domain, int port)
    {
        With(id, session =>
        {
            session.domain = domain;
            session.port = port;
        });
    }

    public void SetDestination(int id, string domain, string ip, int port, int dnsTime)
    {
        With(id, session =>
        {
            session.domain = domain;
            session.port = port;
            session.ip = ip;
            session.dnsTime = dnsTime;
        });
    }

    public void OnStartConnect(int id)
    {
        With(id, session =>
        {
            if (session.state != LongConnState.NEW) return;
            session.StartConnect();
            Logger.Debug($"[{id}] on start connect");
        });
    }

    public void OnConnected(int id)
    {
        With(id, session =>
        {
            if (session.state != LongConnState.CONNECTING) return;
            session.EndConnect(isSuccess: true);
            Logger.Debug($"[{id}] on connected");
        });
    }

    public void OnConnectError(int id) => End(id, "on");

    public void OnDisconnected(int id) => End(id, "disconnected on");

    public void ReportHeartBeatSuccess(int id, int ms) => Count(id, "heartbeat success", static (session, time) => session.AddSample(time), ms);

    public void ReportHeartBeatTimeOut(int id) => Count(id, "heartbeat timeout", static (session, _) => session.AddTimeOut());

    public void ReportAPISuccess(int id, int ms) => Count(id, "api success", static (session, time) => session.AddSample(time), ms);

    public void ReportAPITimeOut(int id) => Count(id, "api timeout", static (session, _) => session.AddTimeOut());

    public void ReportSinglePacketSent(int id) => Count(id, "packet sent", static (session, _) => session.AddSinglePacket());

    /// <summary>Ends every interval now. False when no connection is open or on its way.</summary>
    public bool ForceFlushAll()
    {
        return ForEachOpen(static (session, _) =>
        {
            Logger.Debug($"session [{session.id}] force flush");
            session.ForceFlush();
        });
    }

    /// <summary>Lets every interval begin anew without writing.</summary>
    public void ResetInterval()
    {
        ForEachOpen(static (session, now) =>
        {
            Logger.Debug($"session [{session.id}] reset interval start time");
            session.intervalStartTime = now;
        });
    }

    /// <summary>Every frame.</summary>
    public void CheckInterval()
    {
        ForEachOpen(static (session, now) =>
        {
            if (now - session.intervalStartTime <= NetStatConfig.StatInterval) return;
            session.intervalStartTime = now;
            session.ForceFlush();
            Logger.Debug($"session [{session.id}] flush when over the interval time");
        });
    }

    private LongConnSession GetOrCreateSession(int id)
    {
        if (_sessions.TryGetValue(id, out LongConnSession? session)) return session;
        Logger.Debug($"Create new stat session {id}");
        return _sessions[id] = new LongConnSession(id);
    }

    private void With(int id, Action<LongConnSession> work)
    {
        if (NetStatConfig.IsStatEnabled) Logger.Guard(GetOrCreateSession(id), work);
    }

    // Without a closure: a game at rest comes here with every heartbeat.
    private void Count(int id, string what, Action<LongConnSession, int> count, int ms = 0)
    {
        if (!NetStatConfig.IsStatEnabled) return;
        LongConnSession session = GetOrCreateSession(id);
        Logger.Debug($"Report {what} {id}");
        if (session.state == LongConnState.CONNECTED) count(session, ms);
    }

    private void End(int id, string how)
    {
        With(id, session =>
        {
            if (session.state is not (LongConnState.CONNECTING or LongConnState.CONNECTED)) return;
            bool wasConnecting = session.state == LongConnState.CONNECTING;
            if (wasConnecting) session.EndConnect(isSuccess: false);
            session.Finish();
            Logger.Debug($"[{id}] {how} {(wasConnecting ? "connect to server failed" : "connection broken")}");
        });
    }

    private bool ForEachOpen(Action<LongConnSession, long> work)
    {
        if (!NetStatConfig.IsStatEnabled) return false;
        bool found = false;
        try
        {
            long now = WFTimeUtils.GetUptime();
            for (int i = 0; i < _sessions.Count; i++)
            {
                LongConnSession session = _sessions.GetValueAtIndex(i);
                if (session.IsDone()) continue;
                found = true;
                work(session, now);
            }
        }
        catch (Exception error)
        {
            Logger.Error(error);
        }

        return found;
    }
}
