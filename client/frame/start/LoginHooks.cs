using System.Reflection;

namespace Tidewarden.Client;

/// <summary>Calls what the features have marked with <see cref="OnLoginAttribute"/>.</summary>
internal static class LoginHooks
{
    private static ILookup<LoginStep, MethodInfo>? _methods;
    private static IReadOnlyList<Type>? _scanned;

    private static ILookup<LoginStep, MethodInfo> Methods
    {
        get
        {
            if (_scanned == TypeScan.Types) return _methods!;
            _scanned = TypeScan.Types;
            return _methods = TypeScan.MarkedStaticMethods<OnLoginAttribute>().ToLookup(found => found.Mark.Step, found => found.Method);
        }
    }

    /// <summary>The routines among them go on, on <paramref name="runner"/> or on the scene's, which a logout stops before all else.</summary>
    public static void Start(LoginStep step, Component runner, JsonNode? reply)
    {
        foreach (MethodInfo method in Methods[step])
        {
            if (Call(method, reply, null) is not IEnumerator steps) continue;
            if (step is LoginStep.Activities or LoginStep.Dolphins or LoginStep.ChatTip or LoginStep.MessageCenter) CoroutineProxy.Start(steps);
            else runner.Run(steps);
        }
    }

    /// <summary>A routine that ends when all have ended; what one throws ends it too.</summary>
    public static IEnumerator Await(LoginStep step, JsonNode? reply, ILoadProgress? progress = null)
    {
        foreach (MethodInfo method in Methods[step])
            if (Call(method, reply, progress) is { } outcome and (IEnumerator or IOperation)) yield return outcome;
    }

    private static object? Call(MethodInfo method, JsonNode? reply, ILoadProgress? progress)
    {
        object?[] arguments = Array.ConvertAll(method.GetParameters(),
            parameter => parameter.ParameterType.IsAssignableTo(typeof(ILoadProgress)) ? progress : (object?)reply);
        return method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, arguments, null);
    }
}
