using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;

namespace Tidewarden.Engine;

/// <summary>Reaches <c>Component.member</c>: a bound member or public property that is a number, flag, vector or colour.</summary>
internal static class MemberChannel
{
    private static readonly Dictionary<FieldInfo, (DynamicMethod Get, DynamicMethod Set)> FieldAccess = [];

    public static Channel? Find(Node node, string name)
    {
        if (name.Split('.') is not [var typeName, var memberName]) return null;
        Component? component = Array.Find(node.ComponentArray, component => IsA(component.GetType(), typeName));
        return component is null ? null : Find(component, memberName);
    }

    public static Channel? Find(Component component, string name)
    {
        MemberInfo? member = Array.Find(component.GetType().GetProperties(),
                property => property is { CanRead: true, CanWrite: true } && property.Name.Equals(name, StringComparison.OrdinalIgnoreCase))
            ?? BoundMember.Find(component.GetType(), name)?.Member;
        return Over<float>(number => new Vector4(number), value => value.X)
            ?? Over<int>(number => new Vector4(number), value => (int)MathF.Round(value.X))
            ?? Over<bool>(flag => new Vector4(flag ? 1 : 0), value => value.X != 0)
            ?? Over<Vector2>(Vector.AsVector4, Vector.AsVector2)
            ?? Over<Vector3>(Vector.AsVector4, Vector.AsVector3)
            ?? Over<Color>(Unsafe.BitCast<Color, Vector4>, Unsafe.BitCast<Vector4, Color>);

        Channel? Over<T>(Func<T, Vector4> toNumbers, Func<Vector4, T> fromNumbers)
        {
            (MethodInfo? getter, MethodInfo? setter) = member switch
            {
                PropertyInfo property when property.PropertyType == typeof(T) => (property.GetMethod, property.SetMethod),
                FieldInfo field when field.FieldType == typeof(T) => AccessTo(field),
                _ => default((MethodInfo?, MethodInfo?)),
            };
            if (getter is null || setter is null) return null;
            Func<T> get = getter.CreateDelegate<Func<T>>(component);
            Action<T> set = setter.CreateDelegate<Action<T>>(component);
            return new Channel(() => toNumbers(get()), value => set(fromNumbers(value)));
        }
    }

    private static bool IsA(Type? type, string name) => type is not null && (type.Name == name || IsA(type.BaseType, name));

    // Reflection would box the number in every frame.
    private static (MethodInfo Get, MethodInfo Set) AccessTo(FieldInfo field)
    {
        if (FieldAccess.TryGetValue(field, out var access)) return access;
        Type owner = field.DeclaringType!;
        var get = new DynamicMethod($"get{field.Name}", field.FieldType, [owner], owner);
        ILGenerator code = get.GetILGenerator();
        code.Emit(OpCodes.Ldarg_0);
        code.Emit(OpCodes.Ldfld, field);
        code.Emit(OpCodes.Ret);

        var set = new DynamicMethod($"set{field.Name}", null, [owner, field.FieldType], owner);
        code = set.GetILGenerator();
        code.Emit(OpCodes.Ldarg_0);
        code.Emit(OpCodes.Ldarg_1);
        code.Emit(OpCodes.Stfld, field);
        code.Emit(OpCodes.Ret);
        return FieldAccess[field] = (get, set);
    }
}
