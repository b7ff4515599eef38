namespace Tidewarden.Client;

/// <summary>Tells that a kind of skin has been withdrawn, and hands out what the player gets for it.</summary>
public sealed class UICompensationsSkin : UIWin<UICompensationsSkin.OpenParam>
{
    private const float ClaimDelay = 2;

    [Bound] private Text _noticeText = null!;
    [Bound] private Text _historicalOwnText = null!;
    [Bound] private Text _historicalCostText = null!;
    [Bound] private Button _claimButton = null!;
    [Bound] private Node _rewardParentTrans = null!;
    [Bound] private Template _rewardItemPrefab = null!;

    private readonly List<RewardPreviewItem> _rewardItemList = [];
    private OpenParam _param = null!;

    /// <summary>A routine that ends when the window has opened.</summary>
    public static IEnumerator Show(OpenParam param, Action<object?> onClose) => UIManager.Instance.OpenWin(WinID.UICompensationsSkin, onClose, param);

    protected override void OnAwake() => _claimButton.Clicked += () => GameStateUtils.DisableInputUntil(GetReward());

    protected override void OnOpen(OpenParam param)
    {
        _param = param;
        _claimButton.Node.SetActive(false);
        Tween.After(ClaimDelay, () => _claimButton.Node.SetActive(true)).For(this);
        param.Reward.ShowByAutoLoadPreviewItem(_rewardItemPrefab, _rewardParentTrans, _rewardItemList);
        SkinSystemMgr skins = SkinSystemMgr.Instance;
        _noticeText.Value = Language.GetText($"Compensations.Skin.InfoNotice.{param.SkinType}");
        _historicalOwnText.Value = Language.GetText($"Compensations.Skin.OwnNotice.{param.SkinType}", skins.GetOwnSkinNum(param.SkinType));
        _historicalCostText.Value = $"{skins.GetOwnSkinTotalCostStampNum(param.SkinType)}";
    }

    [WindowSample(WinID.UICompensationsSkin)]
    private static OpenParam Sample()
    {
        var info = new CompensationInfo("wheelButtonSkin");
        info.SetupReward(JsonNode.Parse("""[{"type":"diamond","num":100},{"type":"tili","num":30}]"""));
        return new OpenParam(info);
    }

    private IEnumerator GetReward()
    {
        yield return GameGeneralMiniLogicMgr.Instance.RequestCompensationReward(_param.Info, static reward => reward?.Collect());
        Close();
    }

    public sealed class OpenParam(CompensationInfo info)
    {
        public CompensationInfo Info => info;
        public RewardData Reward { get; } = info.Reward ?? new RewardData();
        public string SkinType => info.Type;
    }
}
