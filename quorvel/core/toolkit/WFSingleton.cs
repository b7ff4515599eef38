using System.Collections.Concurrent;

namespace Quorvel;

/// <summary>One instance a class. When two threads ask first, both may make one; one is kept, and both get that.</summary>
public static class WFSingleton
{
    private static readonly ConcurrentDictionary<Type, object> s_instanceCache = new();

    static WFSingleton() => QuorvelRuntime.Resetting += s_instanceCache.Clear;

    public static T GetInstance<T>() where T : class, new() => GetInstance(static _ => new T());

    public static T GetInstance<T>(IFactory<T> factory) where T : class => GetInstance(_ => factory.Create());

    public static T GetInstance<T>(Func<Type, T> factory) where T : class => (T)s_instanceCache.GetOrAdd(typeof(T), factory);

    /// <summary>Returns the instance that it took out, if there was one.</summary>
    public static T? DestroySingleton<T>() where T : class => s_instanceCache.TryRemove(typeof(T), out object? instance) ? (T)instance : null;

    public static bool HasInstance<T>() => s_instanceCache.ContainsKey(typeof(T));
}
