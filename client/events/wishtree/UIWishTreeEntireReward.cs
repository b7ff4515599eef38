namespace Tidewarden.Client;

/// <summary>What a common box held, for the player whose wish has reached it.</summary>
public sealed class UIWishTreeEntireReward : UIWin<RewardDisplayInfo>
{
    private const float MaskAlpha = 0.8f;

    [Bound] private Node _rewardAnchorTrans = null!;
    [Bound] private RewardPreviewItem _rewardItemPrefab = null!;
    [Bound] private Button _get = null!;

    private readonly List<RewardPreviewItem> _rewardItemList = [];
    private RewardDisplayInfo? _rewardInfo;

    /// <summary>A routine that ends when the window is open. If it cannot open, the reward is given all the same.</summary>
    public static IEnumerator Show(RewardDisplayInfo rewardInfo)
    {
        yield return UIManager.Instance.OpenWin(WinID.UIWishTreeEntireReward, null, rewardInfo);
        if (!UIManager.Instance.IsWinOpened(WinID.UIWishTreeEntireReward)) rewardInfo.Finish();
    }

    /// <summary>The back key takes the reward, like the button.</summary>
    public override void HandlerForBackButton() => OnClick();

    protected override void OnAwake()
    {
        SetMaskAlpha(MaskAlpha);
        _rewardItemList.Add(_rewardItemPrefab);
        _get.Clicked += OnClick;
    }

    protected override void OnOpen(RewardDisplayInfo info)
    {
        _rewardInfo = info;
        _rewardInfo.commonRewardData.ShowByAutoLoadPreviewItem(_rewardItemPrefab.Node, _rewardAnchorTrans, _rewardItemList);
    }

    /// <summary>A window that something else has closed gives the reward all the same.</summary>
    protected override void OnClose()
    {
        base.OnClose();
        _rewardInfo?.Finish();
        _rewardInfo = null;
    }

    [WindowSample(WinID.UIWishTreeEntireReward)]
    private static RewardDisplayInfo Sample() => new(JsonNode.Parse("""{"reward":[{"type":"diamond","num":60},{"type":"tili","num":30}]}"""));

    private void OnClick()
    {
        if (_rewardInfo is not { } info) return;
        _rewardInfo = null;
        info.Collect();
        Close();
    }
}
