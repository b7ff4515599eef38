using pb;

namespace Tidewarden.Client;

/// <summary>Counts the spins of auto play, and says which of them are super-fast: a run of them, then a rest.</summary>
internal sealed class WheelSuperFast
{
    private bool _isAutoPlay;
    private int _autoPlayCount;
    private int _superFastRemain;
    private int _forbidSuperFastCount;

    /// <summary>Null until the table has come; no spin is super-fast without it.</summary>
    public ZhuanPanFastConfig? Config { get; set; }

    public bool IsSuperFast { get; private set; }

    public bool CanUseFastState => Config is not null && _isAutoPlay;

    public void Clean()
    {
        _isAutoPlay = false;
        _autoPlayCount = 0;
        _superFastRemain = 0;
        _forbidSuperFastCount = 0;
        IsSuperFast = false;
    }

    public void SetAutoPlay(bool isAutoPlay)
    {
        Clean();
        _isAutoPlay = isAutoPlay;
    }

    public void OnSpinStart()
    {
        if (!CanUseFastState) return;
        _autoPlayCount++;
        if (IsSuperFast) _superFastRemain--;
        IsSuperFast = _superFastRemain > 0;
        if (_superFastRemain > 0 || _forbidSuperFastCount > 0) _forbidSuperFastCount++;
        if (_forbidSuperFastCount >= Config!.RestNum) _forbidSuperFastCount = _autoPlayCount = 0;
    }

    public void OnWheelResult(string type, long energy, int multiple)
    {
        if (Config is not { } config || !_isAutoPlay || IsSuperFast || _forbidSuperFastCount != 0) return;
        bool triggers = type switch
        {
            WheelItemType.Attack => config.Fire != 0,
            WheelItemType.Steal => config.Steal != 0,
            WheelItemType.Destiny => config.Destiny != 0,
            _ => _autoPlayCount >= config.AutoNum,
        };
        if (!triggers) return;

        long spinsLeft = multiple > 0 ? energy / multiple : energy;
        if (config.Level.FirstOrDefault(level => spinsLeft >= level.Min && (level.Max == 0 || spinsLeft < level.Max)) is { } run)
            _superFastRemain = (int)run.Num;
    }
}
