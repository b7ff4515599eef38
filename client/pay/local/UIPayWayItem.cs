namespace Tidewarden.Client;

/// <summary>One channel in a selector.</summary>
public sealed class UIPayWayItem : Component
{
    [Bound] private Image _icon = null!;
    [Bound] private Text _nameText = null!;
    [Bound] private Node? _normalBg;
    [Bound] private Node? _selectBg;
    [Bound] private Node? _tagEffect;

    private GameAssetRequest? _iconRequest;
    private Routine? _loading;

    public string Channel { get; private set; } = "";

    /// <param name="pid">The product for which it is offered; empty for any.</param>
    public void Initialize(string channel, Action<string> selectCallback, string pid = "")
    {
        Node.Name = channel;
        Node.Require<Button>().Clicked += () => selectCallback(channel);
        LocalChannels channels = ProductMgr.Instance.Channels;
        bool givesMore = pid == "" || channels.GetChannelInfo(pid, channel) is { Reward.Count: > 0 };
        _tagEffect?.SetActive(channels.NeedShowTag(channel) && givesMore);
        ShowIcon(channel);
    }

    internal void ShowIcon(string channel)
    {
        if (channel == Channel) return;
        Release();
        Channel = channel;
        _nameText.Value = Language.GetText($"LocalPay.channel.{channel}");
        _loading = CoroutineProxy.Start(LocalPayManager.Instance.SetIconSprite(_icon, channel, null, request => _iconRequest = request));
    }

    internal void SetSelected(bool isSelected)
    {
        _normalBg?.SetActive(!isSelected);
        _selectBg?.SetActive(isSelected);
    }

    protected override void OnDestroy() => Release();

    private void Release()
    {
        _loading?.Stop();
        Utils.UnloadDynamicSpriteRequest(_iconRequest);
        _iconRequest = null;
    }
}
