namespace Tidewarden.Client;

/// <summary>Base of the managers that are plain objects, made at their first use.</summary>
public abstract class PlainSingleton<T> where T : PlainSingleton<T>, new()
{
    private static T? s_instance;

    static PlainSingleton() => World.Resetting += Reset;

    public static T Instance => s_instance ??= new T();

    /// <summary>The next use makes a new one; whoever kept the old one still has the old one.</summary>
    protected static void Reset() => s_instance = null;
}
