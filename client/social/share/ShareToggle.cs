namespace Tidewarden.Client;

/// <summary>The tick box of a result window, with which the player shares the result on confirming.</summary>
public sealed class ShareToggle : Component
{
    [Bound] private Toggle _selectToggle = null!;
    [Bound] private Node _contentRect = null!;

    private ShareType _shareType;

    /// <summary>Not in the tutorial: the server knows nothing of its results, and would refuse the reward.</summary>
    public bool IsShow => !Global.IsHideShareEntry && !Global.userData.IsOnNoviceGuide
        && !PlatformSocialMgr.Instance.IsShareExposureLimit(_shareType) && Switches.IsShareEnable(ShareWay.Either);

    public bool IsOn => IsShow && _selectToggle.IsOn;

    private PlatformSocialSwitchConfig Switches => PlatformSocialMgr.Instance.GetShareSwitchConfig(_shareType);

    public void Init(ShareType type)
    {
        _shareType = type;
        _selectToggle.IsOn = Switches.IsDefaultSelect;
        _contentRect.SetActive(IsShow);
    }

    public void Share(PlatformSocialCallback? onShareResult, object? extraData = null)
    {
        PlatformSocialMgr social = PlatformSocialMgr.Instance;
        bool isOn = IsOn; // read before this offer is counted, which may use up the day's limit
        social.RecordShareExposure(_shareType);
        ShareOpenType openType = Switches.IsDefaultSelect ? ShareOpenType.Default : ShareOpenType.Initiative;
        if (isOn)
        {
            social.Share(new ShareParam(_shareType, openType, ShareWay.Either, ShareActive.Share, onShareResult, extraData));
            return;
        }

        social.ReportShareCancelInGame(_shareType, openType);
        onShareResult?.Invoke(new PlatformSocialResult(isSuccess: false, isCancel: true));
    }
}
