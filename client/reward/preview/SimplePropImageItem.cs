namespace Tidewarden.Client;

/// <summary>A prize's picture that pops up before it flies somewhere. <see cref="GlobalAssets.PropImageItemPool"/> keeps some.</summary>
public sealed class SimplePropImageItem : Component
{
    private Image _iconImage = null!;
    private Node _lightGO = null!;
    private RewardPreviewItem _rewardItem = null!;
    private Action? _onAppearDone;

    public Node Trans { get; private set; } = null!;

    /// <param name="onAppearDone">Called when it has popped up.</param>
    public void SetContent(RewardDetailData reward, bool showLight, Action? onAppearDone)
    {
        _onAppearDone = onAppearDone;
        SetLightActive(showLight);
        _rewardItem.SetItem(reward);
    }

    /// <summary>A routine, which ends when the picture is there.</summary>
    public IEnumerator SetContentIEnum(RewardDetailData reward, bool showLight, Action? onAppearDone)
    {
        _onAppearDone = onAppearDone;
        SetLightActive(showLight);
        yield return PropertyUtils.SetRewardIcon(_iconImage, reward);
    }

    public void SetLightActive(bool show) => _lightGO.SetActive(show);

    /// <summary>Called by the clip of the appearance.</summary>
    public void OnAppearAnimDone() => _onAppearDone?.Invoke();

    protected override void Awake()
    {
        Trans = Node;
        Node icon = Node.Find("Icon")!;
        _iconImage = icon.Require<Image>();
        _rewardItem = icon.Require<RewardPreviewItem>();
        _lightGO = Node.Find("Light")!;
    }
}
