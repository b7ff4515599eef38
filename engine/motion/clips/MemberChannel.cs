using System.Reflection;
using System.Runtime.CompilerServices;

namespace Tidewarden.Engine;

/// <summary>Reaches <c>Component.member</c>: a public property that is a number, flag, vector or colour.</summary>
internal static class MemberChannel
{
    public static Channel? Find(Node node, string name)
    {
        if (name.Split('.') is not [var typeName, var memberName]) return null;
        Component? component = Array.Find(node.ComponentArray, component => IsA(component.GetType(), typeName));
        return component is null ? null : Find(component, memberName);
    }

    public static Channel? Find(Component component, string name)
    {
        PropertyInfo? member = Array.Find(component.GetType().GetProperties(),
            property => property is { CanRead: true, CanWrite: true } && property.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
        return Over<float>(number => new Vector4(number), value => value.X)
            ?? Over<int>(number => new Vector4(number), value => (int)MathF.Round(value.X))
            ?? Over<bool>(flag => new Vector4(flag ? 1 : 0), value => value.X != 0)
            ?? Over<Vector2>(Vector.AsVector4, Vector.AsVector2)
            ?? Over<Vector3>(Vector.AsVector4, Vector.AsVector3)
            ?? Over<Color>(Unsafe.BitCast<Color, Vector4>, Unsafe.BitCast<Vector4, Color>);

        Channel? Over<T>(Func<T, Vector4> toNumbers, Func<Vector4, T> fromNumbers)
        {
            if (member?.PropertyType != typeof(T)) return null;
            Func<T> get = member.GetMethod!.CreateDelegate<Func<T>>(component);
            Action<T> set = member.SetMethod!.CreateDelegate<Action<T>>(component);
            return new Channel(() => toNumbers(get()), value => set(fromNumbers(value)));
        }
    }

    private static bool IsA(Type? type, string name) => type is not null && (type.Name == name || IsA(type.BaseType, name));
}
