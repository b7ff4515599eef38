using Google.Protobuf;

namespace Quorvel;

/// <summary>A record that waits to be written.</summary>
internal sealed class MsgToWrite(RecordType recordType, int recordSubType, IMessage message)
{
    private const int AddressChecks = 50;
    private const int AddressCheckInterval = 100;

    private static readonly WFLogger s_logger = WFLogger.GetLogger<MsgToWrite>();

    private bool _isTimeAdjusted;

    public MsgToWrite(RecordType recordType, IMessage message) : this(recordType, 0, message) { }

    public static MsgToWrite From(DeviceInfo deviceInfo) => new(RecordType.DeviceInfo, deviceInfo);

    public static MsgToWrite From(AppInfo appInfo) => new(RecordType.AppInfo, appInfo);

    public static MsgToWrite From(RuntimeInfo runtimeInfo) => new(RecordType.RuntimeInfo, runtimeInfo);

    /// <summary>Turns a measurement's stamp into the service's time, and gives an event's name look-up five seconds to end.</summary>
    public async Task WriteTo(Stream fileStream)
    {
        if (!_isTimeAdjusted)
        {
            _isTimeAdjusted = true;
            if (message is NetworkStat stat) stat.TimeStamp = WFTimeUtils.UptimeToServerTime(stat.TimeStamp);
            if (message is NetworkEvent evt)
            {
                evt.TimeStamp = WFTimeUtils.UptimeToServerTime(evt.TimeStamp);
                await WaitForAddress(evt);
            }
        }

        RecordFile.Append(fileStream, Encode());
    }

    public byte[] Encode()
    {
        // A look-up that is late must not change the message between measuring and writing it.
        lock (message)
        {
            s_logger.Info($"Writing => {recordType}: {message}");
            return RecordFile.Encode(recordType, recordSubType, message);
        }
    }

    private static async Task WaitForAddress(NetworkEvent evt)
    {
        for (int check = 0; check < AddressChecks; check++)
        {
            lock (evt)
            {
                if (evt.SrvIP != "") return;
            }

            s_logger.Verbose($"waiting for DNS Resolve ..{check}");
            await AsyncUtils.Delay(AddressCheckInterval);
        }
    }
}
