namespace Tidewarden.Client;

/// <summary>The event's tokens, and the play money and toy cards that they turn into, for all that shows properties.</summary>
internal sealed class EarningOnlineKeeper : PropertyKeeper
{
    public override string[] Keys { get; } = [PropertyNames.THBCoin, PropertyNames.ThaiBaht, PropertyNames.PhoneCard];

    public override long? OwnedCount(string key, int subKey) =>
        key == PropertyNames.THBCoin && PropertyUtils.IsPropActivityOnline(key) ? EarningOnlineMgr.Instance.THBNum : 0;

    public override IEnumerator? SetIcon(Image image, string key, int subKey, string? specialImg) =>
        key == PropertyNames.THBCoin ? null : Show(image, specialImg ?? "");

    public override string? AmountText(string key, long amount) =>
        key == PropertyNames.THBCoin ? null : EarningOnlineMgr.Instance.FormatCurrency(amount);

    private static IEnumerator Show(Image image, string name)
    {
        while (EarningOnlineMgr.Instance.Alive() is { HasIcons: false }) yield return null;
        if (!image.IsDestroyed) image.Sprite = EarningOnlineMgr.Instance.Alive()?.GetIcon(name) ?? image.Sprite;
    }
}
