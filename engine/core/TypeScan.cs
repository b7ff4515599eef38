using System.Reflection;

namespace Tidewarden.Engine;

/// <summary>
/// Finds types in the engine and in every loaded assembly that uses it. This is how a table is filled from many files without
/// anybody keeping a list. Results are in the order of the types' names.
/// </summary>
public static class TypeScan
{
    private static readonly Assembly Engine = typeof(TypeScan).Assembly;
    private static Lazy<Findings> _found = new();

    static TypeScan()
    {
        AppDomain.CurrentDomain.AssemblyLoad += (_, loaded) =>
        {
            if (UsesEngine(loaded.LoadedAssembly)) _found = new();
        };
    }

    public static IReadOnlyList<Type> Types => _found.Value.Types;

    /// <summary>The classes that can be made and are a <typeparamref name="T"/>.</summary>
    public static IEnumerable<Type> Concrete<T>() =>
        Types.Where(type => type is { IsAbstract: false, ContainsGenericParameters: false } && type.IsAssignableTo(typeof(T)));

    /// <summary>One new object of each class that is a <typeparamref name="T"/>.</summary>
    public static IEnumerable<T> CreateAll<T>() => Concrete<T>().Select(type => (T)Activator.CreateInstance(type, nonPublic: true)!);

    public static IEnumerable<(Type Type, T Mark)> Marked<T>() where T : Attribute =>
        Types.SelectMany(type => type.GetCustomAttributes<T>(inherit: false).Select(mark => (type, mark)));

    public static IEnumerable<(MethodInfo Method, T Mark)> MarkedStaticMethods<T>() where T : Attribute =>
        _found.Value.MarkedMethods.Value.SelectMany(method => method.GetCustomAttributes<T>(inherit: false).Select(mark => (method, mark)));

    private static bool UsesEngine(Assembly assembly) =>
        assembly == Engine || !assembly.IsDynamic && assembly.GetReferencedAssemblies().Any(name => name.Name == Engine.GetName().Name);

    private sealed class Findings
    {
        private const BindingFlags OwnStatic = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

        public Findings() => MarkedMethods = new(() =>
            [.. Types.SelectMany(type => type.GetMethods(OwnStatic)).Where(method => method.IsDefined(typeof(Attribute), inherit: false))]);

        public Type[] Types { get; } =
        [
            .. AppDomain.CurrentDomain.GetAssemblies().Where(UsesEngine).SelectMany(assembly => assembly.GetTypes())
                .Where(type => !type.Name.StartsWith('<')).OrderBy(type => type.FullName, StringComparer.Ordinal),
        ];

        public Lazy<MethodInfo[]> MarkedMethods { get; }
    }
}
