using System.Reflection;
using System.Runtime.CompilerServices;

namespace Tidewarden.Engine;

/// <summary>
/// Marks a static method without parameters that uses something whose first use is slow, and throws the result away. It runs on another
/// thread while the window opens, so it must not touch the world.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class WarmUpAttribute : Attribute;

/// <summary>Gets first uses over with on other threads, before a frame meets them.</summary>
public static class WarmUp
{
    private const BindingFlags Own =
        BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>Every routine has this method, which only throws. Ahead-of-time compilation leaves it out, so binding it would compile it.</summary>
    private const string NeverCalled = "System.Collections.IEnumerator.Reset";

    /// <param name="game">The game's assembly. Passing it also makes sure that it is loaded, so that its marked methods are found.</param>
    public static void Begin(Assembly game)
    {
        Start(static () =>
        {
            foreach ((MethodInfo method, _) in TypeScan.MarkedStaticMethods<WarmUpAttribute>())
                Start(method.CreateDelegate<Action>());
        });
        Start(static () => Bind(typeof(WarmUp).Assembly));
        Start(() => Bind(game));
    }

    private static void Start(Action work) => OtherThreads.Run(() => Log.Guard(work));

    /// <summary>Even precompiled, a method's first call loads its types and binds what it calls. This does so without running it.</summary>
    internal static void Bind(Assembly assembly)
    {
        foreach (Type type in assembly.GetTypes().Where(type => !type.ContainsGenericParameters && !type.IsSubclassOf(typeof(Delegate))))
        {
            foreach (MethodBase method in type.GetMethods(Own).Concat<MethodBase>(type.GetConstructors(Own)))
            {
                if (method.Name == NeverCalled || method.IsAbstract || method.ContainsGenericParameters
                    || method.Attributes.HasFlag(MethodAttributes.PinvokeImpl))
                    continue;

                // PrepareMethod passes over a virtual method, and so every routine, unless its function pointer has been asked for.
                _ = method.MethodHandle.GetFunctionPointer();
                RuntimeHelpers.PrepareMethod(method.MethodHandle);
            }
        }
    }
}
