using Google.Protobuf;

namespace Tidewarden.Client;

/// <summary>A request on a realtime channel, from its sending until its reply or its time-out has been handed out.</summary>
public sealed class PtlPackage(PtlHeader reqHeader, byte[] reqBody) : IDisposable
{
    /// <summary>Milliseconds.</summary>
    public const int RecvTimeout = 10_000;

    private byte[]? _reqBuffer;
    private double _timeoutAt = double.PositiveInfinity;

    private event Action<IMessage?>? OnResponseEvent;

    public PtlHeader ReqHeader => reqHeader;

    /// <summary>As it travels.</summary>
    public byte[] ReqBody => reqBody;

    public PtlHeader RspHeader { get; set; }

    /// <summary>Decrypted.</summary>
    public byte[]? RspBody { get; set; }

    public IMessage? DecodedRspMsg { get; set; }

    public byte[] GetBuffer() => _reqBuffer ??= new RealtimePacket(reqHeader, reqBody).Encode();

    /// <summary>The listener gets the reply, or null when none has come in time.</summary>
    public void AddResponseListener(Action<IMessage?>? listener) => OnResponseEvent += listener;

    public void StartTimeout() => _timeoutAt = Clock.Uptime + RecvTimeout / 1000.0;

    public void StopTimeout() => _timeoutAt = double.PositiveInfinity;

    public bool IsTimeout() => Clock.Uptime >= _timeoutAt;

    public void InvokeResponseEvent() => OnResponseEvent?.Invoke(DecodedRspMsg);

    public void InvokeResponseOnTimeout() => OnResponseEvent?.Invoke(null);

    public void Dispose() => OnResponseEvent = null;
}

/// <summary>A message that waits for the main thread.</summary>
public readonly record struct ReceivedPackageItem(uint cmdId, IMessage? message);
