using System.Reflection;
using Google.Protobuf;

namespace Tidewarden.Server;

/// <summary>A method that answers a path or a remote call.</summary>
internal sealed class Endpoint
{
    private readonly MethodInfo _method;
    private readonly Type[] _parameters;

    public Endpoint(MethodInfo method, Access access)
    {
        _method = method;
        _parameters = [.. method.GetParameters().Select(parameter => parameter.ParameterType)];
        RequestType = _parameters.FirstOrDefault(type => type.IsAssignableTo(typeof(IMessage)));
        bool Known(Type type) =>
            type == typeof(Form) || type == typeof(Caller) || type == RequestType || (type == typeof(Player) && access == Access.Session);
        if (method.ReturnType != typeof(Reply) || !_parameters.All(Known))
            throw new InvalidOperationException($"{method.DeclaringType!.Name}.{method.Name} has no endpoint's signature.");
    }

    public Type? RequestType { get; }

    /// <summary>The class of the feature that answers.</summary>
    public Type Owner => _method.DeclaringType!;

    public string Name => _method.Name;

    public Reply Invoke(Game game, params object?[] offered)
    {
        object?[] arguments = Array.ConvertAll(_parameters, type => Array.Find(offered, type.IsInstanceOfType));
        return (Reply)_method.Invoke(game.Get(Owner), BindingFlags.DoNotWrapExceptions, null, arguments, null)!;
    }
}
