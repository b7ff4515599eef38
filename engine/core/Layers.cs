namespace Tidewarden.Engine;

/// <summary>Names for the 32 layers. A name gets its number when it is first used, so templates and code only need to agree on names.</summary>
public static class Layers
{
    public const int Default = 0;

    private static readonly List<string> Names = [nameof(Default)];

    public static int Of(string name)
    {
        lock (Names) // templates are planned on other threads
        {
            int layer = Names.IndexOf(name);
            if (layer >= 0) return layer;
            if (Names.Count == 32) throw new InvalidOperationException($"No layer is left for \"{name}\"");
            Names.Add(name);
            return Names.Count - 1;
        }
    }
}

/// <summary>A set of layers.</summary>
public readonly record struct LayerMask(int Bits)
{
    public static readonly LayerMask All = new(-1);

    public static LayerMask Of(params ReadOnlySpan<string> names)
    {
        int bits = 0;
        foreach (string name in names) bits |= 1 << Layers.Of(name);
        return new LayerMask(bits);
    }

    /// <summary>Reads names apart by spaces, or "all".</summary>
    public static LayerMask Parse(string text) => text == "all" ? All : Of(text.Split(' ', StringSplitOptions.RemoveEmptyEntries));

    public bool Has(int layer) => (Bits >> layer & 1) != 0;
}
