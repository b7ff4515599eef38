namespace Tidewarden.Client;

/// <summary>
/// A feature's say about properties that it counts, pictures or writes itself. Deriving from this is all it takes:
/// <see cref="PropertyUtils"/> asks the keeper of a key first, and null leaves the matter to it.
/// </summary>
public abstract class PropertyKeeper
{
    private static readonly Dictionary<string, PropertyKeeper> ByKey =
        TypeScan.CreateAll<PropertyKeeper>().SelectMany(keeper => keeper.Keys.Select(key => (key, keeper))).ToDictionary();

    public abstract string[] Keys { get; }

    public static PropertyKeeper? Of(string key) => ByKey.GetValueOrDefault(key);

    public virtual long? OwnedCount(string key, int subKey) => null;

    /// <summary>A routine that replaces the stock picture, which the image shows meanwhile.</summary>
    public virtual IEnumerator? SetIcon(Image image, string key, int subKey, string? specialImg) => null;

    /// <summary>The whole text of an amount, for what is a currency.</summary>
    public virtual string? AmountText(string key, long amount) => null;
}
