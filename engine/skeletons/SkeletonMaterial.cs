namespace Tidewarden.Engine;

/// <summary>How a skeleton that is put together at run time is drawn. Its file reads "normal" or "additive", and may go on "; #FFE27A".</summary>
[Asset(".material")]
public sealed record SkeletonMaterial(bool Additive, Color Color)
{
    public static SkeletonMaterial Read(AssetFile file) => file.Text.Split(';', StringSplitOptions.TrimEntries) switch
    {
        [var blend and ("normal" or "additive"), .. var tint] when tint.Length < 2 =>
            new SkeletonMaterial(blend == "additive", tint is [var color] ? Color.Parse(color) : Color.White),
        _ => throw new InvalidDataException("a material is \"normal\" or \"additive\", with at most a colour after a semicolon"),
    };
}
