namespace Tidewarden.Client;

/// <summary>Says whether the table with this MD5 need not be downloaded.</summary>
public delegate bool JudgeNoNeedToLoadDelegate(string md5);

/// <summary>Steers the loader of one resource type.</summary>
public class I18NResLoaderAppointedParam
{
    public bool IsNoNeedToWaitOnLogin { get; init; }

    public JudgeNoNeedToLoadDelegate? IsNoNeedToLoad { get; init; }

    /// <summary>Called when a download has ended; not when none was needed, nor when the language failed to load for lack of it.</summary>
    public Action? OnLoadDone { get; init; }
}

public sealed class I18NResLoaderAppointedParam_StringTable : I18NResLoaderAppointedParam
{
    /// <summary>The loader writes into this very map.</summary>
    public Dictionary<string, string>? AppointedStringTable { get; init; }

    public bool HasAppointedStringTable() => AppointedStringTable is { Count: > 0 };
}
