using Quorvel;
using Tidewarden.Server;

namespace Tidewarden.App;

/// <summary>The program's command line.</summary>
public sealed record AppOptions
{
    public const string Usage = """
        --server ADDRESS    play on this server instead of the built-in one
        --platform ADDRESS  send network statistics to this service (ending in /api) instead of the server's own; none for nowhere
        --data FOLDER       where the game keeps its files
        --port N            the built-in server's port
        --control           let the built-in server take control commands, with the token printed at the start
        --dev               log everything, reload changed templates, and enable the developers' keys
        """;

    /// <summary>Null for the built-in one.</summary>
    public string? ServerAddress { get; init; }

    /// <summary>Null for the one beside the game server, empty for none.</summary>
    public string? PlatformAddress { get; init; }

    public string DataFolder { get; init; } = Engine.DataFolder.ByConvention("Tidewarden");

    /// <summary>Of the built-in server. Its data folder and its log are the program's.</summary>
    public ServerOptions Server { get; init; } = new();

    public bool Development { get; init; }

    /// <exception cref="FormatException">With the line to show.</exception>
    public static AppOptions Parse(IEnumerable<string> arguments)
    {
        var options = new AppOptions();
        var rest = new Queue<string>(arguments);
        while (rest.TryDequeue(out string? name))
        {
            options = name switch
            {
                "--server" => options with { ServerAddress = WebAddress(Value()) },
                "--platform" => options with { PlatformAddress = Service(Value()) },
                "--data" => options with { DataFolder = Value() },
                "--port" => options with { Server = options.Server with { Port = Port(Value()) } },
                "--control" => options with { Server = options.Server with { RemoteControl = true } },
                "--dev" => options with { Development = true },
                _ => throw new FormatException($"There is no option {name}; --help lists them."),
            };

            string Value() => rest.TryDequeue(out string? value) ? value : throw new FormatException($"{name} needs a value.");
        }

        return options;
    }

    private static int Port(string text) => ushort.TryParse(text, out ushort port) ? port : throw new FormatException($"{text} is no port.");

    private static string Service(string text) => text == "none" ? "" : QuorvelContext.IsServiceAddress(text)
        ? text
        : throw new FormatException($"{text} must end in /api, and be https unless it is on loopback.");

    private static string WebAddress(string text) =>
        Uri.TryCreate(text.Contains("://") ? text : $"http://{text}", UriKind.Absolute, out Uri? address) && address.Scheme is "http" or "https"
            ? address.AbsoluteUri.TrimEnd('/') + "/"
            : throw new FormatException($"{text} is no http or https address.");
}
