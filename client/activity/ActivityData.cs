namespace Tidewarden.Client;

/// <summary>One activity, as far as its entrance needs to know it.</summary>
public class ActivityData(string id, params ActivityPosition[] positions)
{
    public string Id => id;

    public IReadOnlyList<ActivityPosition> Positions => positions;

    /// <summary>The lowest comes first in its bar.</summary>
    public int Priority { get; init; }

    /// <summary>In the device's Unix seconds; null for one that does not end.</summary>
    public long? EndTimestamp { get; init; }

    public bool IsDone { get; private set; }

    /// <summary>Its red dot is on.</summary>
    public bool IsNotice { get; private set; }

    public bool IsShowLeftSecond => EndTimestamp is not null;

    /// <summary>Negative after the end.</summary>
    public int LeftSecond => (int)(EndTimestamp - NewDays.LocalTimeStamp ?? 0);

    public bool IsActive => !IsDone && IsShowAble();

    public virtual bool IsShowNewFlagOnMainEntrance => false;

    /// <summary>A locked activity still has its entrance.</summary>
    public virtual bool HasUnlock() => FucUnlockMgr.Instance.IsActOpen(Id);

    public virtual bool IsShowAble() => !IsShowLeftSecond || LeftSecond > 0;

    public void RefreshStatus(bool isActiveStatusChange)
    {
        if (isActiveStatusChange) EventCenter.Invoke(EventNames.RefreshActivityStatus, Id);
        EventCenter.Invoke(EventNames.RefreshActivityNotice, Id);
        EventCenter.Invoke(EventNames.UpdateNoticeNum);
    }

    public void SetNoticeStatus(bool isNotice)
    {
        IsNotice = isNotice;
        RefreshStatus(false);
    }

    public void SetDoneStatus(bool isDone)
    {
        if (isDone == IsDone) return;
        IsDone = isDone;
        RefreshStatus(true);
    }

    /// <summary>A routine.</summary>
    public IEnumerator OnEntranceClick(ActivityPosition position)
    {
        yield return GameStateUtils.DisableInputUntil(HandleEntranceClick(position));
        SetNoticeStatus(false);
    }

    protected virtual IEnumerator HandleEntranceClick(ActivityPosition position)
    {
        yield break;
    }
}
