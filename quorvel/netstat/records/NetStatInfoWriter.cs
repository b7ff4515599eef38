using System.Collections.Concurrent;
using Google.Protobuf;

namespace Quorvel;

/// <summary>Takes measurements from any thread without keeping it waiting, and appends them to the out file every ten seconds.</summary>
internal sealed class NetStatInfoWriter
{
    /// <summary>Nothing is written before the login. While the service stays away, what comes beyond this many is dropped.</summary>
    public const int MostQueued = 4096;

    private const int PassInterval = 10_000;

    private static readonly WFLogger s_logger = WFLogger.GetLogger<NetStatInfoWriter>();

    private readonly ConcurrentQueue<MsgToWrite> _dataToWrite = new();
    private volatile bool _isRunning = true;

    private NetStatInfoWriter()
    {
        // Two threads may each make a writer, of which one is kept; the handler is to be there once.
        WFNetworkWatcher.Instance.ReachabilityChangeEvent -= OnNetworkReachabilityChangeHandler;
        WFNetworkWatcher.Instance.ReachabilityChangeEvent += OnNetworkReachabilityChangeHandler;
    }

    public static NetStatInfoWriter Instance => WFSingleton.GetInstance(static _ => new NetStatInfoWriter());

    public static void DestroyInstance() => WFSingleton.DestroySingleton<NetStatInfoWriter>()?.Destroy();

    public static void WriteCurrentRuntimeInfo()
    {
        Write().CaptureErrors();

        static async Task Write() => Instance.WriteRuntimeInfo(await DeviceInfoCollector.GetRuntimeInfo());
    }

    public void Destroy()
    {
        _isRunning = false;
        WFNetworkWatcher.Instance.ReachabilityChangeEvent -= OnNetworkReachabilityChangeHandler;
    }

    public void WriteAppInfo(AppInfo appInfo) => Enqueue(RecordType.AppInfo, appInfo);

    public void WriteDeviceInfo(DeviceInfo deviceInfo) => Enqueue(RecordType.DeviceInfo, deviceInfo);

    public void WriteRuntimeInfo(RuntimeInfo runtimeInfo) => Enqueue(RecordType.RuntimeInfo, runtimeInfo);

    public void WriteNetworkEvent(NetworkEvent networkEvent) => Enqueue(RecordType.NetworkEvent, networkEvent);

    public void WriteNetworkStat(NetworkStat networkStat) => Enqueue(RecordType.NetworkStat, networkStat);

    public async Task RunLoop()
    {
        var file = new OutFile(s_logger);
        bool firstNetworkInfoNeedWrite = true;
        while (_isRunning)
        {
            try
            {
                MsgToWrite? first = null;
                if (!await file.Prepare() && firstNetworkInfoNeedWrite)
                {
                    // The file may be an earlier run's: what follows in it was measured in this run's circumstances.
                    s_logger.Debug("write networkInfo");
                    s_logger.Verbose(_dataToWrite.IsEmpty ? "Append to queue tail" : "insert to queue first");
                    first = MsgToWrite.From(await DeviceInfoCollector.GetRuntimeInfo());
                    firstNetworkInfoNeedWrite = false;
                }

                if (first is not null || !_dataToWrite.IsEmpty) await WriteQueued(file, first);
            }
            catch (Exception error)
            {
                file.IsKnownWhole = false;
                s_logger.Warn(error);
            }

            if (_isRunning) await AsyncUtils.Delay(PassInterval);
        }

        s_logger.Debug("Writer run loop exit.");
    }

    private static void OnNetworkReachabilityChangeHandler(NetReachability reachability)
    {
        s_logger.Info($"Network changed -> {reachability}");
        WriteCurrentRuntimeInfo();
    }

    private void Enqueue(RecordType type, IMessage message)
    {
        if (!NetStatConfig.IsStatEnabled || _dataToWrite.Count >= MostQueued) return;
        s_logger.Info($"Enqueue -> {type}:{message}");
        _dataToWrite.Enqueue(new MsgToWrite(type, message));
    }

    private async Task WriteQueued(OutFile file, MsgToWrite? first)
    {
        s_logger.Debug($"Writing {_dataToWrite.Count + (first is null ? 0 : 1)} msg..");
        using FileStream stream = file.OpenAtEnd();
        s_logger.Debug($"cur size: {stream.Length}");
        if (first is not null) await first.WriteTo(stream);
        while (_isRunning && (file.HasOnlyHeaders || stream.Position <= NetStatConfig.SingleFileSizeLimit)
            && _dataToWrite.TryDequeue(out MsgToWrite? record))
        {
            await record.WriteTo(stream);
            file.HasOnlyHeaders = false;
        }

        s_logger.Debug($"Flush!  cur size: {stream.Position}");
    }
}
