namespace Quorvel;

public sealed class WFStopWatchTaskInfo(string taskName, long timeMillis)
{
    public string GetTaskName() => taskName;

    public long GetTimeMillis() => timeMillis;

    public double GetTimeSeconds() => timeMillis / 1000.0;
}

/// <summary>Times one task after another by the uptime. For one thread at a time.</summary>
public sealed class WFStopWatch(string id = "")
{
    private readonly List<WFStopWatchTaskInfo> _taskList = [];
    private bool _keepTaskList = true;
    private long _startTimeMillis;
    private string? _currentTaskName;
    private WFStopWatchTaskInfo? _lastTaskInfo;
    private int _taskCount;
    private long _totalTimeMillis;

    public string Id => id;

    public bool isRunning => _currentTaskName is not null;

    public void SetKeepTaskList(bool keep) => _keepTaskList = keep;

    public WFStopWatch Start(string taskName = "")
    {
        if (isRunning) throw new ApplicationException("Can't start StopWatch: it's already running");
        _startTimeMillis = WFTimeUtils.GetUptime();
        _currentTaskName = taskName;
        return this;
    }

    public WFStopWatch Stop()
    {
        if (_currentTaskName is null) throw new ApplicationException("Can't stop StopWatch: it's not running");
        _lastTaskInfo = new WFStopWatchTaskInfo(_currentTaskName, WFTimeUtils.GetUptime() - _startTimeMillis);
        _totalTimeMillis += _lastTaskInfo.GetTimeMillis();
        if (_keepTaskList) _taskList.Add(_lastTaskInfo);
        _currentTaskName = null;
        _taskCount++;
        return this;
    }

    public long GetLastTaskTimeMillis() => Last("interval").GetTimeMillis();

    public string GetLastTaskName() => Last("name").GetTaskName();

    public WFStopWatchTaskInfo GetLastTaskInfo() => Last("info");

    public long GetTotalTimeMillis() => _totalTimeMillis;

    public double GetTotalTimeSeconds() => _totalTimeMillis / 1000.0;

    public int GetTaskCount() => _taskCount;

    public WFStopWatchTaskInfo[] GetTaskInfo() => _keepTaskList ? [.. _taskList] : throw new ApplicationException("Task info is not being kept!");

    public string ShortSummary() => $"StopWatch '{Id}': running time (millis) = {_totalTimeMillis}";

    public string PrettyPrint()
    {
        if (!_keepTaskList) return $"{ShortSummary()}\nNo task info kept";
        string rule = new('-', 41);
        return $"{ShortSummary()}\n{rule}\nms     %     Task name\n{rule}\n"
            + string.Concat(_taskList.Select(task => $"  {task.GetTimeMillis():D}  {Share(task):P2}  {task.GetTaskName()}\n"));
    }

    public override string ToString()
    {
        if (!_keepTaskList) return ShortSummary() + "; no task info kept";
        return ShortSummary()
            + string.Concat(_taskList.Select(task => $"; [{task.GetTaskName()}] took {task.GetTimeMillis():D}  = {Share(task):P2}"));
    }

    private WFStopWatchTaskInfo Last(string what) => _lastTaskInfo ?? throw new ApplicationException($"No tasks run: can't get last task {what}");

    private double Share(WFStopWatchTaskInfo task) => task.GetTimeMillis() / (double)_totalTimeMillis;
}
