namespace Quorvel;

/// <summary>Makes Android calls safe on any thread: only the outermost call of a thread attaches it, and the main thread always is.</summary>
public static class WFNativeUtils
{
    [ThreadStatic] private static int s_jniInvokingCount;

    private static IAndroidRuntime Android => QuorvelRuntime.Host.Android ?? throw new PlatformNotSupportedException("There is no Android side.");

    public static void AttachJNI()
    {
        if (AsyncUtils.IsInMainThread()) return;
        if (s_jniInvokingCount == 0) Android.AttachCurrentThread();
        s_jniInvokingCount++;
    }

    public static void DetachJNI()
    {
        if (!AsyncUtils.IsInMainThread() && --s_jniInvokingCount == 0) Android.DetachCurrentThread();
    }

    public static T WrapJNIHandle<T>(string className, Func<IAndroidClass, T> call)
    {
        AttachJNI();
        try
        {
            using IAndroidClass handle = Android.OpenClass(className);
            return call(handle);
        }
        finally
        {
            DetachJNI();
        }
    }

    public static void WrapJNIHandle(string className, Action<IAndroidClass> call)
    {
        WrapJNIHandle(className, handle =>
        {
            call(handle);
            return true;
        });
    }
}
