namespace Quorvel;

/// <summary>A value that is gone so many milliseconds of uptime after it was set.</summary>
public sealed class WFTimeLimitData<T> where T : class
{
    private T? _data;
    private long _createTime;
    private long _periodOfValidity;

    public WFTimeLimitData() { }

    public WFTimeLimitData(T? data, long periodOfValidity) => Init(data, periodOfValidity);

    public bool isExpired => _createTime == 0 || WFTimeUtils.GetUptime() - _createTime > _periodOfValidity;

    public T? data
    {
        get
        {
            if (isExpired) _data = null;
            return _data;
        }
        set => UpdateData(value);
    }

    public void Init(T? data, long periodOfValidity)
    {
        _periodOfValidity = periodOfValidity;
        UpdateData(data);
    }

    public void UpdateData(T? data)
    {
        _data = data;
        _createTime = WFTimeUtils.GetUptime();
    }

    public void Clear()
    {
        _data = null;
        _createTime = 0;
    }

    /// <summary>One look at the clock, so that answer and value agree.</summary>
    internal bool TryRead(out T? value)
    {
        bool live = !isExpired;
        if (!live) _data = null;
        value = _data;
        return live;
    }
}
