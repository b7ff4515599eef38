using System.Net.Sockets;

namespace Tidewarden.Client;

/// <summary>How both connections tell of their sockets' troubles.</summary>
internal static class SocketLog
{
    public static void Failure(string logTag, Exception failure)
    {
        if (failure is SocketException socket)
        {
            Debug.LogWarningFormat(logTag + "Socket Exception, ErrCode={0}, Info={1}", socket.ErrorCode, failure);
        }
        else
        {
            Debug.LogWarningFormat(logTag + "NetworkMgr Exception: Type={0}, Info={1}", failure.GetType(), failure);
        }
    }

    public static void Close(string logTag, PlainSocket? socket)
    {
        try
        {
            socket?.Dispose();
        }
        catch (SocketException failure)
        {
            Debug.LogWarning(logTag, "Close Socket Exception on ReleaseSocket:", failure);
        }
    }
}
