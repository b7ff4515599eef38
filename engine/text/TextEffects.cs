namespace Tidewarden.Engine;

/// <summary>What is drawn around and over the letters. None of it moves them. Measures are points, y up.</summary>
public record struct TextEffects()
{
    private const float OutlineShare = 0.085f, LeastOutline = 2, DropShare = 0.06f;

    public bool Outline { get; set; }
    public Color OutlineColor { get; set; } = Color.Black;

    /// <summary>Outside the letters; negative to go by the text size.</summary>
    public float OutlineWidth { get; set; } = -1;

    /// <summary>How much lower a second copy of the outline lies; negative to go by the text size.</summary>
    public float OutlineDrop { get; set; } = -1;

    public bool Shadow { get; set; }
    public Color ShadowColor { get; set; } = new(0, 0, 0, 0.5f);
    public Vector2 ShadowDistance { get; set; } = new(0, -2);

    /// <summary>From the top of the capitals to the baseline of every line, multiplied with the text's colour.</summary>
    public bool Gradient { get; set; }
    public Color GradientTop { get; set; } = Color.White;
    public Color GradientBottom { get; set; } = Color.White;

    internal readonly float WidthAt(float size) =>
        !Outline ? 0
        : OutlineWidth >= 0 ? OutlineWidth
        : Math.Max(LeastOutline, size * OutlineShare);

    internal readonly float DropAt(float size) =>
        !Outline ? 0
        : OutlineDrop >= 0 ? OutlineDrop
        : size * DropShare;
}
