namespace Quorvel;

/// <summary>Times in milliseconds. Measurements are stamped with the uptime, which becomes the service's time when they are written.</summary>
public static class WFTimeUtils
{
    public const long MS_OF_SECOND = 1000;
    public const long MS_OF_MINUTES = 60 * MS_OF_SECOND;
    public const long MS_OF_HOUR = 60 * MS_OF_MINUTES;
    public const long MS_OF_DAY = 24 * MS_OF_HOUR;

    private const string NoServerTime = "Server time not set!!! use sys datetime instead.";

    public static readonly DateTime UnixEpoch = DateTime.UnixEpoch;

    private static readonly WFLogger s_logger = WFLogger.GetLogger(nameof(WFTimeUtils));
    private static volatile Moment? _update;

    static WFTimeUtils() => QuorvelRuntime.Resetting += () => _update = null;

    public static long ServerTimeFromUptimeNow => UptimeToServerTime(GetUptime());

    public static long ServerTimeFromLocalDateTimeNow => LocalDateTime2ServerTime(CurrentUnixMs());

    public static long GetUptime() => QuorvelCoreNative.Instance.GetUptime();

    /// <summary>The clock value counts as UTC, whatever its kind.</summary>
    public static long DateTimeToUnixMs(DateTime dateTime, bool doNotThrow = false)
    {
        if (dateTime < UnixEpoch && !doNotThrow)
            throw new ArgumentException("DateTime value may not be before the epoch", nameof(dateTime));
        return (dateTime - UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;
    }

    public static DateTime UnixMsToDateTime(long unixMs) => UnixEpoch.AddTicks(unixMs * TimeSpan.TicksPerMillisecond);

    public static long CurrentUnixMs() => DateTimeToUnixMs(QuorvelRuntime.Host.Clock.GetUtcNow().UtcDateTime);

    /// <summary>0 forgets the service's time.</summary>
    public static void UpdateServerTime(long serverTime) =>
        _update = serverTime == 0 ? null : new Moment(serverTime, GetUptime(), CurrentUnixMs());

    /// <summary>While the service's time is not known, the local time of this call.</summary>
    public static long UptimeToServerTime(long uptime)
    {
        if (_update is { } update) return uptime + update.ServerTime - update.Uptime;
        s_logger.Error(NoServerTime);
        return CurrentUnixMs();
    }

    public static long LocalDateTime2ServerTime(long localTime)
    {
        if (_update is { } update) return localTime + update.ServerTime - update.SysDateTime;
        s_logger.Warn(NoServerTime);
        return localTime;
    }

    public static long MsOfSeconds(double x) => (long)(x * MS_OF_SECOND);

    public static long MsOfMinutes(double x) => (long)(x * MS_OF_MINUTES);

    public static long MsOfHours(double x) => (long)(x * MS_OF_HOUR);

    public static long MsOfDays(double x) => (long)(x * MS_OF_DAY);

    private sealed record Moment(long ServerTime, long Uptime, long SysDateTime);
}
