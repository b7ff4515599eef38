namespace Tidewarden.Client;

/// <summary>What a page wants its button to show. A feature derives from it and marks its class with <see cref="NavigationPageAttribute"/>.</summary>
public class NavigationData(string id)
{
    public string ID { get; set; } = id;

    /// <summary>The text of the bubble.</summary>
    public string TipsWords { get; set; } = "";

    public bool IsSpecial => IsShowSpecial();
    public bool IsRedNotice => IsShowRedNotice();
    public bool IsGreenNotice => IsShowGreenNotice();
    public bool IsNotice => IsShowRedNotice() || IsShowGreenNotice();
    public bool IsBubble => NavigationMgr.Instance.IsOnWheelPage && IsShowBubble();
    public int RedNum => RedNoticeNum();
    public int GreenNum => GreenNoticeNum();
    public bool SelectedHideDotNotice => IsSelectedHideDotNotice();
    public NoticeType NoticeType => CurrentNoticeType();
    public bool IsUnlock => HasUnlock();
    public bool IsLockOnNoviceGuide => LockOnNoviceGuide();

    /// <summary>The button is lit from behind.</summary>
    public virtual bool IsShowSpecial() => false;

    public virtual bool IsShowRedNotice() => false;

    public virtual bool IsShowGreenNotice() => false;

    public virtual bool IsShowBubble() => false;

    public virtual int RedNoticeNum() => 0;

    public virtual int GreenNoticeNum() => 0;

    public virtual bool IsSelectedHideDotNotice() => true;

    public virtual NoticeType CurrentNoticeType() =>
        IsShowRedNotice() ? NoticeType.RedDot
        : IsShowGreenNotice() ? NoticeType.GreenDot
        : NoticeType.None;

    /// <summary>The moment to work out whatever the answers above are read from.</summary>
    public virtual void OnRefreshStatus()
    {
    }

    public virtual bool HasUnlock() => true;

    public virtual bool LockOnNoviceGuide() => true;

    public void RefreshNoticeStatus()
    {
        OnRefreshStatus();
        EventCenter.Invoke(EventNames.RefreshNavigationNoticeStatus, ID);
    }

    public void RefreshSpecialStatus() => EventCenter.Invoke(EventNames.RefreshNavigationSpecialStatus, ID);

    /// <summary>Bubbles show on the wheel page only; elsewhere the text is kept for the return to it.</summary>
    public void ShowBubble(string? tipsWords)
    {
        if (string.IsNullOrEmpty(tipsWords)) return;
        TipsWords = tipsWords;
        EventCenter.Invoke(EventNames.ShowNavigationBubble, ID);
    }
}
