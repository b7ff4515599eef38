namespace Tidewarden.Client;

public enum NetOperationType { Invalid, GameRequest, CDNRequest }

/// <summary>Hears how long requests take. Nothing stands behind it: records are dropped.</summary>
public static class NetworkQualityReporter
{
    public static void Start() { }

    /// <param name="duration">Seconds.</param>
    public static void AddRecord(string url, float duration, NetOperationType type, bool isSuccess) { }
}
