namespace Tidewarden.Client;

/// <summary>Which part of the unions a line of the log is about.</summary>
public enum UnionLogType
{
    NonUnion, UnionUIBase, CreateUnion, UnionInfo, UnionMemberInfo, UnionFlag, UnionChat, UnionRank, UnionMessage, UnionMemberHandle,
    UnionRequest, UnionUIManager, UnionRed, UnionTaskSkip,
}

/// <summary>The unions' lines in the game's log.</summary>
public sealed class UnionLog
{
    public bool m_EnableTime = true, m_EnableModule = true;
    public bool m_EnableMessageLog = true, m_EnableWarningLog = true, m_EnableErrorLog = true, m_EnableExceptionLog = true;

    public void Message(UnionLogType type, string message)
    {
        if (m_EnableMessageLog && Debug.enabled) Debug.Log(Line(type, message));
    }

    public void Warning(UnionLogType type, string message)
    {
        if (m_EnableWarningLog && Debug.enabled) Debug.LogWarning(Line(type, message));
    }

    public void Error(UnionLogType type, string message)
    {
        if (m_EnableErrorLog && Debug.enabled) Debug.LogError(Line(type, message));
    }

    public void Exception(Exception exception)
    {
        if (m_EnableExceptionLog && Debug.enabled) Debug.LogException(exception);
    }

    internal string Line(UnionLogType type, string message) => StringUtils.Format("{0}{1} {2}",
        m_EnableTime ? $"[{Clock.LocalNow:yyyy-MM-dd HH:mm:ss}]" : "", m_EnableModule ? $"[Union]-[{type}]" : "", message);
}
