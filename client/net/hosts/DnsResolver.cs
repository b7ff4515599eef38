using System.Net;

namespace Tidewarden.Client;

/// <summary>Finds a host's address without holding up the frame.</summary>
public static class DnsResolver
{
    private const string LogTag = "DnsResolver:";
    private const float PollSeconds = 0.05f;

    /// <summary>A routine. The callback gets the first address and true, or null and false.</summary>
    public static IEnumerator StartResolveHostInCoroutine(string hostName, Action<string?, bool>? onResultCallback, float timeOut = 5)
    {
        BackgroundWork<IPAddress[]> lookUp = Background.Run(() => Dns.GetHostAddresses(hostName));
        for (int polls = 0; !lookUp.IsDone && polls * PollSeconds <= timeOut; polls++)
            yield return Wait.Seconds(PollSeconds);

        IPAddress[] found = [];
        if (!lookUp.IsDone) Debug.Log(LogTag, "Timeout!");
        else if (lookUp.Error is { } error) Debug.Log(LogTag, "Exception:", error.Message);
        else found = lookUp.Result;

        foreach (IPAddress address in found) Debug.Log(LogTag, "ResolvedIp:", hostName, " -> ", address);
        onResultCallback?.Invoke(found.FirstOrDefault()?.ToString(), found.Length > 0);
    }
}
