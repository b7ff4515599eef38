namespace Tidewarden.Client;

/// <summary>The event's tokens, for all that shows properties.</summary>
internal sealed class ToyTokenKeeper : PropertyKeeper
{
    public override string[] Keys { get; } = [PropertyNames.THBCoin];

    public override string Activity => ActivityName.EarningOnline;

    public override long? OwnedCount(string key, int subKey) => PropertyUtils.IsPropActivityOnline(key) ? EarningOnlineMgr.Instance.THBNum : 0;
}

/// <summary>The play money and toy cards that the tokens turn into.</summary>
internal sealed class ToyMoneyKeeper : PropertyKeeper
{
    public override string[] Keys { get; } = [PropertyNames.ThaiBaht, PropertyNames.PhoneCard];

    public override IEnumerator? SetIcon(Image image, string key, int subKey, string? specialImg) => Show(image, specialImg ?? "");

    public override string? AmountText(string key, long amount) => EarningOnlineMgr.Instance.FormatCurrency(amount);

    private static IEnumerator Show(Image image, string name)
    {
        while (EarningOnlineMgr.Instance.Alive() is { HasIcons: false }) yield return null;
        if (!image.IsDestroyed) image.Sprite = EarningOnlineMgr.Instance.Alive()?.GetIcon(name) ?? image.Sprite;
    }
}
