using System.Reflection;

namespace Tidewarden.Server;

/// <summary>The feature classes and their marked methods, looked up once a process.</summary>
internal sealed class FeatureCatalogue
{
    public static readonly FeatureCatalogue Own = new(typeof(Feature).Assembly.GetTypes());

    public FeatureCatalogue(IEnumerable<Type> types)
    {
        Types = [.. types.Where(type => type.IsSubclassOf(typeof(Feature)) && !type.IsAbstract)
            .OrderBy(type => type.Name, StringComparer.Ordinal)];
        const BindingFlags any = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;
        foreach (MethodInfo method in Types.SelectMany(type => type.GetMethods(any | BindingFlags.DeclaredOnly)))
        {
            foreach (object mark in method.GetCustomAttributes(inherit: false))
            {
                if (mark is PathAttribute path) Paths.Add(path.Path, new Endpoint(method, path.Access));
                if (mark is RpcAttribute rpc) Calls.Add(rpc.Command, new Endpoint(method, Access.Session));
                if (mark is CommandAttribute command) Commands.Add(command.Name, new ControlCommand(method, command));
            }
        }
    }

    public Type[] Types { get; }
    public Dictionary<string, Endpoint> Paths { get; } = [];
    public Dictionary<CMD, Endpoint> Calls { get; } = [];
    public Dictionary<string, ControlCommand> Commands { get; } = [];
}
