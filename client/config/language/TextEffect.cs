namespace Tidewarden.Client;

/// <summary>The named colours of text effects. A kind without a colour of its own gives white.</summary>
public static class TextEffect
{
    public enum ShadowEffectType { None, DarkBrown, PaleBrown, DarkGreen, DarkRed, DarkBlue, Custom }

    public enum OutlineEffectType { None, DarkBrown, PaleBrown, DarkGreen, DarkRed, DarkBlue, Custom }

    public enum GradientEffectType { None, Yellow, Orange, Green, Red, Blue, PinkBrown, Custom }

    /// <summary>Top and bottom.</summary>
    public readonly record struct GradientEffectColor(Color Color0, Color Color1);

    private static readonly Color DarkBrown = Color.Bytes(88, 43, 17);
    private static readonly Color DarkGreen = Color.Bytes(62, 84, 12);
    private static readonly Color DarkRed = Color.Bytes(124, 20, 38);
    private static readonly Color DarkBlue = Color.Bytes(30, 61, 97);

    public static Color GetShadowEffectColor(ShadowEffectType type) => type switch
    {
        ShadowEffectType.DarkBrown => DarkBrown,
        ShadowEffectType.PaleBrown => Color.Bytes(103, 75, 56),
        ShadowEffectType.DarkGreen => DarkGreen,
        ShadowEffectType.DarkRed => DarkRed,
        ShadowEffectType.DarkBlue => DarkBlue,
        _ => Color.White,
    };

    public static Color GetOutlineEffectColor(OutlineEffectType type) => type switch
    {
        OutlineEffectType.DarkBrown => DarkBrown,
        OutlineEffectType.PaleBrown => Color.Bytes(125, 58, 6),
        OutlineEffectType.DarkGreen => DarkGreen,
        OutlineEffectType.DarkRed => DarkRed,
        OutlineEffectType.DarkBlue => DarkBlue,
        _ => Color.White,
    };

    public static GradientEffectColor GetGradientEffectColor(GradientEffectType type) => type switch
    {
        GradientEffectType.Yellow => new(Color.Bytes(253, 243, 203), Color.Bytes(249, 219, 115)),
        GradientEffectType.Orange => new(Color.Bytes(254, 253, 250), Color.Bytes(250, 240, 197)),
        GradientEffectType.Green => new(Color.Bytes(253, 254, 250), Color.Bytes(243, 250, 197)),
        GradientEffectType.Red => new(Color.Bytes(254, 251, 250), Color.Bytes(250, 215, 195)),
        GradientEffectType.Blue => new(Color.Bytes(251, 254, 254), Color.Bytes(195, 250, 244)),
        GradientEffectType.PinkBrown => new(Color.Bytes(209, 155, 165), Color.Bytes(177, 123, 123)),
        _ => new(Color.White, Color.White),
    };
}

/// <summary>The three effects of one way to set text.</summary>
public readonly record struct TextEffectInfo(
    TextEffect.OutlineEffectType OutLineType, TextEffect.ShadowEffectType ShadowType, TextEffect.GradientEffectType GradientType);
