namespace Quorvel;

/// <summary>The Android runtime, as far as the library calls it.</summary>
public interface IAndroidRuntime
{
    void AttachCurrentThread();

    void DetachCurrentThread();

    IAndroidClass OpenClass(string name);
}

public interface IAndroidClass : IDisposable
{
    T CallStatic<T>(string method, params object[] arguments);

    void CallStatic(string method, params object[] arguments);

    T GetStatic<T>(string field);
}
