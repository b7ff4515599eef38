using System.Net;
using System.Net.Sockets;

namespace Quorvel;

/// <summary>Fills the fields that all kinds of network event share.</summary>
internal static class ProtoExtensions
{
    private static readonly WFLogger Logger = WFLogger.GetLogger("ProtoExtensions");

    /// <summary>Returns at once. A host name's address is filled in later, under the event's lock.</summary>
    /// <exception cref="UriFormatException">The text is no absolute address.</exception>
    public static void SetUrlInfo(this NetworkEvent evt, string url)
    {
        evt.URL = url;
        var address = new Uri(url, UriKind.Absolute);
        evt.ProtoType = address.Scheme;
        evt.SrvDomain = address.Host;
        if (address.HostNameType == UriHostNameType.Dns) AsyncUtils.RunOnMainThread(() => LookUp(evt).CaptureErrors());
        else evt.SetAddress(address.Host, 0);
    }

    public static void SetAddress(this NetworkEvent evt, string ip, long lookUpMilliseconds)
    {
        lock (evt)
        {
            evt.SrvIP = ip;
            evt.DNSResolvTime = lookUpMilliseconds;
        }
    }

    public static void SetTransfer(this NetworkEvent evt, long bytes, long milliseconds)
    {
        evt.FileSize = bytes;
        evt.DownloadTime = milliseconds;
        evt.DownloadSpeed = milliseconds == 0 ? 0 : bytes * 1000 / milliseconds;
    }

    public static string? FirstIPv4(this IPAddress[] addresses) =>
        Array.Find(addresses, address => address.AddressFamily == AddressFamily.InterNetwork)?.ToString();

    private static async Task LookUp(NetworkEvent evt)
    {
        try
        {
            (IPAddress[] addresses, long milliseconds) = await AsyncUtils.Resolve(evt.SrvDomain);
            if (addresses.FirstIPv4() is { } ip) evt.SetAddress(ip, milliseconds);
        }
        catch (SocketException unknown)
        {
            Logger.Debug(unknown);
        }
    }
}
