namespace Tidewarden.Client;

/// <summary>What is asked of the device in the same way on every platform.</summary>
public static class NativeInterface
{
    public static string deviceUniqueIdentifier => Device.Facts.Id;

    public static void RegisterNotify()
    {
    }

    public static void DisposePush()
    {
    }
}
