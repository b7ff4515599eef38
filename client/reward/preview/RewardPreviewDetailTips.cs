namespace Tidewarden.Client;

/// <summary>The tip beside a lucky box's icon: what may be inside, and the special prize.</summary>
public sealed class RewardPreviewDetailTips : Component
{
    private const float EdgeMargin = 30, HangsBelowFrom = 0.7f;

    private static GameAssetRequest? s_request;

    [Bound] private TapShowItem _tapShowItem = null!;
    [Bound] private CanvasGroup _canvasGroup = null!;
    [Bound] private Node _topArrowGO = null!;
    [Bound] private Node _bottomArrowGO = null!;
    [Bound] private RewardPreviewItem _specialRewardItem = null!;
    [Bound] private Text _specialRewardTipsText = null!;
    [Bound] private Text _specialRewardNameText = null!;
    [Bound] private Text _titleText = null!;
    [Bound] private Node _rewardsParentTrans = null!;
    [Bound] private Template _rewardPrefab = null!;

    private readonly List<RewardPreviewItem> _rewardItemList = [];
    private Routine? _placing;
    private Node? _icon;

    static RewardPreviewDetailTips() => World.Resetting += () => s_request = null;

    /// <summary>With <paramref name="IsOn3DScene"/>, the icon is drawn by the game camera.</summary>
    public sealed record ShowParam(
        Node PreviewIconTrans, RewardDetailData PreviewReward, RewardData InnerReward, RewardDetailData? SpecialReward,
        string SpecialRewardTips, bool IsOn3DScene);

    public static IEnumerator Create(Action<RewardPreviewDetailTips> onCreate)
    {
        GameAssetRequest request = s_request ??= GameAssets.LoadAsync<Template>("GainReward/RewardPreviewDetailTips");
        yield return request;
        if (request.As<Template>() is { } template && Global.Canvas is { } canvas)
            onCreate(template.Instantiate<RewardPreviewDetailTips>(canvas.DynamicContent2.Node));
    }

    public void Show(ShowParam param)
    {
        if (_tapShowItem.IsShowing() || _placing is { IsDone: false }) return;
        _titleText.Value = PropertyUtils.GetPropertyNameText(param.PreviewReward.PropertyKey, param.PreviewReward.SubKey);
        param.InnerReward.ShowByAutoLoadPreviewItem(_rewardPrefab, _rewardsParentTrans, _rewardItemList);
        _specialRewardItem.SetItem(param.SpecialReward);
        if (param.SpecialReward is { } special)
        {
            _specialRewardTipsText.Value = param.SpecialRewardTips;
            _specialRewardNameText.Value = PropertyUtils.GetPropertyNameText(special.PropertyKey, special.SubKey);
        }
        _placing = CoroutineProxy.Start(PopUp(param));
    }

    /// <summary>How far from its left edge a tip has its arrow, so that it keeps clear of the screen's edges.</summary>
    internal static float ArrowDistance(float x, float screenWidth, float tipWidth) =>
        x < tipWidth / 2 ? x - EdgeMargin
        : screenWidth - x < tipWidth / 2 ? tipWidth - (screenWidth - x - EdgeMargin)
        : tipWidth / 2;

    /// <summary>Hides the tip when its icon is gone: the back key can close the icon's window without the touch that ends a tip.</summary>
    protected override void Update()
    {
        if (_icon.Alive() is not { ActiveInTree: true }) _tapShowItem.HideImmediately();
    }

    private IEnumerator PopUp(ShowParam param)
    {
        yield return Wait.Frames(2);
        if (Node.IsDestroyed || param.PreviewIconTrans.IsDestroyed) yield break;

        // Only what is switched on is arranged.
        _canvasGroup.Alpha = 0;
        Node.SetActive(true);
        Layout.RebuildNow(Node);
        _icon = param.PreviewIconTrans;
        Place(_icon, param.IsOn3DScene);
        Node.SetActive(false);
        _canvasGroup.Alpha = 1;
        _tapShowItem.Show();
    }

    private void Place(Node icon, bool on3DScene)
    {
        if (Global.UiCamera is not { } ui || Global.Canvas is not { } canvas) return;
        Camera camera = on3DScene && Global.Camera is { } scene ? scene.CameraComponent : icon.ViewCamera ?? ui;
        Vector3 seen = camera.WorldToViewport(icon.Position);
        bool below = seen.Y >= HangsBelowFrom;

        Box area = icon.EnsureRect().Area;
        Vector3 anchor = camera.WorldToScreen(icon.ToWorld(new Vector3(area.Center.X, below ? area.Min.Y : area.Max.Y, 0)));
        float screenWidth = canvas.Popup.Rect.Width;
        Rect.Pivot = new Vector2(ArrowDistance(seen.X * screenWidth, screenWidth, Rect.Width) / Rect.Width, below ? 1 : 0);
        Node.Position = ui.ScreenToWorld(anchor with { Z = canvas.DynamicContent2.PlaneDistance });

        _topArrowGO.SetActive(below);
        _bottomArrowGO.SetActive(!below);
        Rect arrow = (below ? _topArrowGO : _bottomArrowGO).EnsureRect();
        arrow.AnchoredPosition = arrow.AnchoredPosition with { X = (Rect.Pivot.X - 0.5f) * Rect.Width };
    }
}
