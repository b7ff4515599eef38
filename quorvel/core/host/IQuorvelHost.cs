using System.Collections;
using System.Net;

namespace Quorvel;

/// <summary>All that the library needs of the program it lives in. Called on the main thread unless a member says otherwise.</summary>
public interface IQuorvelHost
{
    /// <summary>Where the platform service is; see <see cref="QuorvelContext.CGI_ROOT"/>. Empty for none.</summary>
    string ServiceAddress { get; }

    string DataFolder { get; }

    /// <summary>Read from any thread.</summary>
    TimeProvider Clock { get; }

    SystemFacts Facts { get; }

    NetReachability Reachability { get; }

    /// <summary>Null where there is no Android side. Read from any thread.</summary>
    IAndroidRuntime? Android { get; }

    /// <summary>Null when the app has no configuration of that name.</summary>
    QuorvelCoreConfig? LoadConfig(string name);

    /// <summary>A stored setting; empty when absent.</summary>
    string GetString(string key);

    /// <summary>A stored setting; 0 when absent.</summary>
    int GetInt(string key);

    void SetString(string key, string value);

    void SetInt(string key, int value);

    /// <summary>
    /// A routine that sends the call at its first step and yields null until it has ended; its last value is the reply, if one came.
    /// It may be asked for on any thread.
    /// </summary>
    IEnumerator<HttpReply?> Send(HttpCall call);

    /// <summary>Called on any thread but the main one.</summary>
    Task<IPAddress[]> Resolve(string hostName);

    void Log(string line);

    /// <summary>An error that nobody waited for. Called on any thread; it must not end the program.</summary>
    void LogUnhandled(Exception error);

    /// <summary>Makes the object that tells the context of start, frames, focus, pause and the end.</summary>
    void MakeHolder(QuorvelContext context);

    /// <summary>Runs the first step now and the others as frames pass, while the holder lives. It yields null or a <see cref="FrameWait"/>.</summary>
    void StartRoutine(IEnumerator steps);
}
