using System.Reflection;

namespace Tidewarden.Client;

/// <summary>A static method that a feature has marked with <typeparamref name="TMark"/>: one row of a table that many folders fill.</summary>
internal sealed class FeatureHook<TMark>(MethodInfo method, TMark mark) where TMark : Attribute
{
    private static IReadOnlyList<FeatureHook<TMark>> _all = [];
    private static IReadOnlyList<Type>? _scanned;

    /// <summary>Also those of an assembly that was loaded after the first look, as the scenarios' steps are by the tests.</summary>
    public static IReadOnlyList<FeatureHook<TMark>> All
    {
        get
        {
            IReadOnlyList<Type> types = TypeScan.Types;
            if (_scanned == types) return _all;
            _all = [.. TypeScan.MarkedStaticMethods<TMark>().Select(found => new FeatureHook<TMark>(found.Method, found.Mark))];
            _scanned = types;
            return _all;
        }
    }

    public TMark Mark => mark;

    /// <summary>
    /// Hands over those arguments for which the method has a parameter, by their types; null for one that is missing. Returns a routine's
    /// steps, not yet begun, if that is what it gives.
    /// </summary>
    public IEnumerator? Call(params object?[] arguments)
    {
        object?[] fitting = Array.ConvertAll(method.GetParameters(), parameter => Array.Find(arguments, parameter.ParameterType.IsInstanceOfType));
        return method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, fitting, null) as IEnumerator;
    }
}
