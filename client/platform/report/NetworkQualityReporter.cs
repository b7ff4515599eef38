namespace Tidewarden.Client;

public enum NetOperationType { Invalid, GameRequest, CDNRequest, MAX }

/// <param name="duration">Milliseconds.</param>
public sealed record NetOperationRecord(string url, NetOperationType opType, int duration, bool isSuccess);

/// <summary>The record of one finished request or download.</summary>
public sealed class NetworkStatsData(NetOperationRecord operation) : ReportDataBase(TableName)
{
    public const string TableName = "t_network_stats_new";

    public override string FormatContent() => Join(Global.userData.uid, operation.opType, operation.url, operation.duration, operation.isSuccess);
}

/// <summary>Hears how long requests take, and tells the data centre slowly: one record at a time, the oldest first.</summary>
public sealed class NetworkQualityReporter : PlainSingleton<NetworkQualityReporter>
{
    public const float ReportGap = 15;

    private const int MostRecords = 200;
    private const string ForeignPictureDomain = "facebook.com";

    private readonly Queue<NetOperationRecord> _operationQueue = [];

    public void Start() => CoroutineProxy.StartWithoutStop(Report());

    /// <param name="duration">Seconds.</param>
    public void AddRecord(string url, float duration, NetOperationType type, bool isSuccess)
    {
        if (type == NetOperationType.CDNRequest && url.Contains(ForeignPictureDomain)) return;
        if (_operationQueue.Count == MostRecords) _operationQueue.Dequeue();
        _operationQueue.Enqueue(new NetOperationRecord(url, type, (int)(duration * 1000), isSuccess));
    }

    private IEnumerator Report()
    {
        _operationQueue.Clear();
        while (true)
        {
            if (_operationQueue.TryDequeue(out NetOperationRecord? record))
                ReportHelper.ReportToDataCenter(new NetworkStatsData(record));
            yield return Wait.Seconds(ReportGap);
        }
    }
}
