namespace Tidewarden.Client;

/// <summary>The tick box of a result window, with which the player shares the result on confirming.</summary>
public sealed class ShareToggle : Component
{
    [Bound] private Toggle _selectToggle = null!;
    [Bound] private Node _contentRect = null!;

    private ShareType _shareType;

    public bool IsShow => !Global.IsHideShareEntry;

    public bool IsOn => IsShow && _selectToggle.IsOn;

    public void Init(ShareType type)
    {
        _shareType = type;
        _selectToggle.IsOn = PlatformSocialMgr.Instance.GetShareSwitchConfig(type).IsDefaultSelect;
        _contentRect.SetActive(IsShow);
    }

    /// <summary>There is nowhere to post to yet, so a ticked box counts as shared.</summary>
    public void Share(Action<PlatformSocialResult>? onShareResult)
    {
        Debug.Log($"Share {_shareType}: {IsOn}");
        onShareResult?.Invoke(new PlatformSocialResult(IsOn ? PlatformSocialResultFlag.Succ : PlatformSocialResultFlag.Cancel));
    }
}
