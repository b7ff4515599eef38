namespace Quorvel;

/// <summary>The plug-in's settings. Times are milliseconds; the service's login reply replaces the four limits.</summary>
public static class NetStatConfig
{
    public const string FILE_SUFFIX = ".bin";
    public const string TEMP_FILE_SUFFIX = ".tmp";
    public const string WRITING_TEMP_FILENAME = "out";
    public const string STORAGE_DIR = "quorvel/netstat/";
    public const string PERSISTENT_KEY_SDK_VERSION = "Quorvel.SDKVersion";
    public const string PERSISTENT_KEY_APP_VERSION = "Quorvel.APPVersion";
    public const string PERSISTENT_KEY_MAX_COMPLETED_TASK_ID = "Quorvel.MaxCompletedTaskID";
    public const string PERSISTENT_KEY_OUT_CREATE_TIME = "Quorvel.OutCreateTime";

    static NetStatConfig()
    {
        SetBuiltInValues();
        QuorvelRuntime.Resetting += SetBuiltInValues;
    }

    /// <summary>Never true without a service: nothing is measured that nobody would fetch.</summary>
    public static bool IsStatEnabled { get => field && QuorvelContext.CGI_ROOT != ""; set; }

    /// <summary>The bytes at which the out file is set aside.</summary>
    public static long SingleFileSizeLimit { get; private set; }

    public static long StatInterval { get; private set; }

    /// <summary>The age at which the out file is set aside.</summary>
    public static long UploadPeriodLimit { get; private set; }

    public static long PullInterval { get; private set; }

    internal static string StoragePath => Path.Combine(QuorvelContext.APPLICATION_PERSISTENT_DATA_PATH, STORAGE_DIR);

    /// <summary>Only positive values count: one that the service left out reads 0, and would make a loop spin.</summary>
    internal static void Take(ConstantConfig limits)
    {
        if (limits.FileSizeLimit > 0) SingleFileSizeLimit = limits.FileSizeLimit;
        if (limits.StatisticsInterval > 0) StatInterval = limits.StatisticsInterval;
        if (limits.UploadPeriodLimit > 0) UploadPeriodLimit = limits.UploadPeriodLimit;
        if (limits.PullInterval > 0) PullInterval = limits.PullInterval;
    }

    private static void SetBuiltInValues()
    {
        IsStatEnabled = true;
        SingleFileSizeLimit = 3000;
        StatInterval = WFTimeUtils.MS_OF_MINUTES;
        UploadPeriodLimit = 2 * WFTimeUtils.MS_OF_HOUR;
        PullInterval = 5 * WFTimeUtils.MS_OF_MINUTES;
    }
}
