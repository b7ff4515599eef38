namespace Tidewarden.Client;

/// <summary>All hammers are there: the hen calls the player to her beach.</summary>
[EndsWith(ActivityName.SmashEggs)]
public sealed class UISmashEggsGoPanel : UIWin
{
    [Bound] private Button _btnClose = null!;
    [Bound] private Button _btnGo = null!;
    [Bound] private Skeleton _startSpine = null!;

    protected override void OnAwake()
    {
        _btnClose.Clicked += CloseWithoutParam;
        _btnGo.Clicked += OnBtnGoClick;
        SetSkin();
    }

    /// <summary>A skin brings a figure of its own.</summary>
    private void SetSkin()
    {
        if (SkinUIMgr.Instance?.GetPrefab(ActivityName.SmashEggs, "StartSpine") is not { } template) return;
        Node usual = _startSpine.Node;
        Node skinned = template.Instantiate(usual.Parent);
        skinned.LocalPosition = usual.LocalPosition;
        skinned.SiblingIndex = usual.SiblingIndex;
        _startSpine = skinned.Require<Skeleton>();
        usual.Destroy();
    }

    private void OnBtnGoClick()
    {
        SmashEggsMgr.Instance.Report(ReportAction.Click, "");
        ActivityCenterMgr.Instance.RecordCheckDetailTimestamp(ActivityName.SmashEggs);
        SmashEggsMgr.Instance.ToSmashEggs(isFromEntrance: false, () => this.Alive()?.Close(), needFreshInfo: true);
    }
}
