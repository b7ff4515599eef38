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

    /// <summary>Every routine has one, which only throws. The compiler that works ahead leaves it out, so binding would compile it.</summary>
    private const string NeverCalled = "System.Collections.IEnumerator.Reset";

    /// <param name="game">Being named, it is loaded, and so its marks are found.</param>
    public static void Begin(Assembly game)
    {
        Start(static () =>
        {
            foreach ((MethodInfo method, _) in TypeScan.MarkedStaticMethods<WarmUpAttribute>()) Start(method.CreateDelegate<Action>());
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
                if (method.Name == NeverCalled || method.IsAbstract || method.ContainsGenericParameters || method.Attributes.HasFlag(MethodAttributes.PinvokeImpl)) continue;

                // A virtual method, and so every routine, is passed over unless it has been given an address.
                _ = method.MethodHandle.GetFunctionPointer();
                RuntimeHelpers.PrepareMethod(method.MethodHandle);
            }
        }
    }
}
