using System.Text;

namespace Quorvel;

/// <summary>The library's own log. All loggers share one threshold, at first <see cref="WFLogLevel.ERROR"/>, and the outputs.</summary>
public sealed class WFLogger : IWFLogger
{
    public const int ANDROID_PAGE_LENGTH = 900;

    private static readonly List<IWFLoggerOutput> s_outputList = [new WFConsoleLoggerOutput()];
    private static WFLogLevel s_level = WFLogLevel.ERROR;

    private string _extraTag = "";

    static WFLogger()
    {
        QuorvelRuntime.Resetting += () =>
        {
            s_level = WFLogLevel.ERROR;
            lock (s_outputList) s_outputList.RemoveRange(1, s_outputList.Count - 1);
        };
    }

    private WFLogger(string tag) => Tag = tag;

    public string Tag { get; }

    public static WFLogger GetLogger(string tag) => new(tag);

    public static WFLogger GetLogger<T>() => new(typeof(T).Name);

    public static WFLogger GetLogger(object owner) => new(owner.GetType().Name);

    public static void SetLevel(WFLogLevel level) => s_level = level;

    public static void AddLoggerOutput(IWFLoggerOutput output)
    {
        lock (s_outputList)
        {
            if (!s_outputList.Contains(output)) s_outputList.Add(output);
        }
    }

    public WFLogger WithExtraTag(string tag)
    {
        _extraTag = tag;
        return this;
    }

    public void Verbose(string message) => Log(WFLogLevel.VERBOSE, message, null);
    public void Verbose(Exception exception) => Log(WFLogLevel.VERBOSE, null, exception);
    public void Verbose(string message, Exception exception) => Log(WFLogLevel.VERBOSE, message, exception);
    public void Debug(string message) => Log(WFLogLevel.DEBUG, message, null);
    public void Debug(Exception exception) => Log(WFLogLevel.DEBUG, null, exception);
    public void Debug(string message, Exception exception) => Log(WFLogLevel.DEBUG, message, exception);
    public void Info(string message) => Log(WFLogLevel.INFO, message, null);
    public void Info(Exception exception) => Log(WFLogLevel.INFO, null, exception);
    public void Info(string message, Exception exception) => Log(WFLogLevel.INFO, message, exception);
    public void Warn(string message) => Log(WFLogLevel.WARN, message, null);
    public void Warn(Exception exception) => Log(WFLogLevel.WARN, null, exception);
    public void Warn(string message, Exception exception) => Log(WFLogLevel.WARN, message, exception);
    public void Error(string message) => Log(WFLogLevel.ERROR, message, null);
    public void Error(Exception exception) => Log(WFLogLevel.ERROR, null, exception);
    public void Error(string message, Exception exception) => Log(WFLogLevel.ERROR, message, exception);
    public void Fatal(string message) => Log(WFLogLevel.FATAL, message, null);
    public void Fatal(Exception exception) => Log(WFLogLevel.FATAL, null, exception);
    public void Fatal(string message, Exception exception) => Log(WFLogLevel.FATAL, message, exception);

    internal static bool Keeps(WFLogLevel level) => level >= s_level;

    internal static IEnumerable<string> SplitLogIfOutOfLimit(string line, int pageSize)
    {
        if (line.Length <= pageSize) return [line.Trim()];
        int total = (line.Length + pageSize - 1) / pageSize;
        return line.Chunk(pageSize).Select((page, index) => $"[>>{index + 1}/{total}<<]{new string(page)}");
    }

    internal void Verbose(ref LogText<AtVerbose> message) => Verbose(message.Take());
    internal void Debug(ref LogText<AtDebug> message) => Debug(message.Take());
    internal void Info(ref LogText<AtInfo> message) => Info(message.Take());

    /// <summary>What the action throws is logged, and the caller goes on.</summary>
    internal void Guard(Action action, WFLogLevel level = WFLogLevel.ERROR) => Guard(action, static run => run(), level);

    internal void Guard<T>(T subject, Action<T> action, WFLogLevel level = WFLogLevel.ERROR)
    {
        try
        {
            action(subject);
        }
        catch (Exception error)
        {
            Log(level, null, error);
        }
    }

    private void Log(WFLogLevel level, string? message, Exception? exception)
    {
        if (!Keeps(level)) return;
        var text = new StringBuilder($"[{level,5}][{Environment.CurrentManagedThreadId}]");
        if (!string.IsNullOrWhiteSpace(Tag)) text.Append($"[{Tag}]");
        if (!string.IsNullOrWhiteSpace(_extraTag)) text.Append($"[{_extraTag}]");
        if (!string.IsNullOrWhiteSpace(message)) text.Append($" {message}");
        if (exception is not null)
            text.Append($"\n{exception.GetType().Name}:{exception.Message}\n{exception.StackTrace}");

        string line = text.ToString();
        IWFLoggerOutput[] outputs;
        lock (s_outputList) outputs = [.. s_outputList];
        foreach (IWFLoggerOutput output in outputs)
        {
            foreach (string page in SplitLogIfOutOfLimit(line, ANDROID_PAGE_LENGTH)) output.Log(level, page);
        }
    }
}
