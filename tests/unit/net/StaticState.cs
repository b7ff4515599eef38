using System.Reflection;

namespace Tidewarden.UnitTests;

/// <summary>
/// What the client keeps outside its scenes, in words that can be compared: "Class.field" and its value, its length, or just that there is one.
/// </summary>
internal static class StaticState
{
    private const BindingFlags Statics = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private const BindingFlags Members = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    private static readonly FieldInfo[] Fields =
        [.. typeof(GameClient).Assembly.GetTypes().SelectMany(FamilyOf).Distinct().SelectMany(type => type.GetFields(Statics)).Where(IsKept)];

    public static Dictionary<string, string> Read() => Fields.ToDictionary(
        field => $"{field.DeclaringType!.GenericTypeArguments.FirstOrDefault()?.Name ?? field.DeclaringType.Name}.{field.Name}",
        field => Describe(field.GetValue(null)));

    // A singleton's instance is kept by its base class.
    private static IEnumerable<Type> FamilyOf(Type type)
    {
        if (type.ContainsGenericParameters) yield break;
        yield return type;
        if (type.BaseType is { IsConstructedGenericType: true } shared && shared.Assembly == type.Assembly)
            foreach (Type ancestor in FamilyOf(shared)) yield return ancestor;
    }

    private static bool IsKept(FieldInfo field) =>
        !field.IsLiteral && !field.Name.StartsWith("<>", StringComparison.Ordinal) && field.DeclaringType!.Name[0] != '<'
        && (!field.IsInitOnly || typeof(IEnumerable).IsAssignableFrom(field.FieldType))
        && !field.FieldType.Name.StartsWith("ConditionalWeakTable", StringComparison.Ordinal);

    private static string Describe(object? value) => value switch
    {
        null or Node { IsDestroyed: true } or Component { IsDestroyed: true } => "none",
        string text => text,
        IEnumerable many => $"{many.Cast<object?>().Count()} entries",
        _ when value.GetType().IsValueType => value.ToString()!,
        _ => value.GetType() is var kind && kind.GetFields(Members).Length == 0 ? "none" : kind.Name, // an object without fields keeps nothing
    };
}
