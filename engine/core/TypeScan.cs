using System.Reflection;

namespace Tidewarden.Engine;

/// <summary>
/// Finds types in the engine and in every loaded assembly that uses it. This is how a table is filled from many files without
/// anybody keeping a list. Results are in the order of the types' names.
/// </summary>
public static class TypeScan
{
    private static readonly Assembly Engine = typeof(TypeScan).Assembly;
    private static Type[]? _types;

    static TypeScan() => AppDomain.CurrentDomain.AssemblyLoad += (_, loaded) =>
    {
        if (UsesEngine(loaded.LoadedAssembly)) _types = null;
    };

    public static IReadOnlyList<Type> Types => _types ??=
    [
        .. AppDomain.CurrentDomain.GetAssemblies().Where(UsesEngine).SelectMany(assembly => assembly.GetTypes())
            .Where(type => !type.Name.StartsWith('<')).OrderBy(type => type.FullName, StringComparer.Ordinal),
    ];

    /// <summary>The classes that can be made and are a <typeparamref name="T"/>.</summary>
    public static IEnumerable<Type> Concrete<T>() =>
        Types.Where(type => type is { IsAbstract: false, ContainsGenericParameters: false } && type.IsAssignableTo(typeof(T)));

    /// <summary>One new object of each class that is a <typeparamref name="T"/>.</summary>
    public static IEnumerable<T> CreateAll<T>() => Concrete<T>().Select(type => (T)Activator.CreateInstance(type, nonPublic: true)!);

    public static IEnumerable<(Type Type, T Mark)> Marked<T>() where T : Attribute =>
        Types.SelectMany(type => type.GetCustomAttributes<T>(inherit: false).Select(mark => (type, mark)));

    public static IEnumerable<(MethodInfo Method, T Mark)> MarkedStaticMethods<T>() where T : Attribute =>
        Types.SelectMany(type => type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
            .SelectMany(method => method.GetCustomAttributes<T>(inherit: false).Select(mark => (method, mark)));

    private static bool UsesEngine(Assembly assembly) =>
        assembly == Engine || !assembly.IsDynamic && assembly.GetReferencedAssemblies().Any(name => name.Name == Engine.GetName().Name);
}
