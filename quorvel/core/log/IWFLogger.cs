namespace Quorvel;

public enum WFLogLevel { VERBOSE, DEBUG, INFO, WARN, ERROR, FATAL }

public interface IWFLogger
{
    /// <summary>Changes this logger and returns it.</summary>
    WFLogger WithExtraTag(string tag);

    void Verbose(string message);
    void Verbose(Exception exception);
    void Verbose(string message, Exception exception);
    void Debug(string message);
    void Debug(Exception exception);
    void Debug(string message, Exception exception);
    void Info(string message);
    void Info(Exception exception);
    void Info(string message, Exception exception);
    void Warn(string message);
    void Warn(Exception exception);
    void Warn(string message, Exception exception);
    void Error(string message);
    void Error(Exception exception);
    void Error(string message, Exception exception);
    void Fatal(string message);
    void Fatal(Exception exception);
    void Fatal(string message, Exception exception);
}

public interface IWFLoggerOutput
{
    /// <summary>One page of a line, on the thread that wrote it.</summary>
    void Log(WFLogLevel level, string message);
}

/// <summary>Writes to the host's log, always on the main thread.</summary>
public sealed class WFConsoleLoggerOutput : IWFLoggerOutput
{
    public void Log(WFLogLevel level, string message)
    {
        if (AsyncUtils.IsInMainThread()) Write(message);
        else QuorvelContext.RunOnMainThread(() => Write(message));
    }

    private static void Write(string page) => QuorvelRuntime.Host.Log("[Quorvel]" + page);
}
