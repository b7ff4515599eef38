namespace Tidewarden.Engine;

/// <summary>What becomes of text that is too long for its box even after shrinking.</summary>
public enum TextOverflow
{
    /// <summary>It is drawn beyond the box.</summary>
    Spill,

    /// <summary>Lines below the box are left out, and what passes the box's right edge.</summary>
    Cut,

    /// <summary>As <see cref="Cut"/>, and what is left ends in an ellipsis.</summary>
    Ellipsis,
}

/// <summary>All that decides where the letters of a string stand.</summary>
public record struct TextSettings()
{
    public Font? Font { get; set; }

    /// <summary>Points.</summary>
    public float Size { get; set; } = 20;

    /// <summary>From baseline to baseline, in text sizes.</summary>
    public float LineHeight { get; set; } = 1.25f;

    public Alignment Align { get; set; } = Alignment.Center;

    public bool Wrap { get; set; }

    /// <summary>
    /// Shrinks to stay in the box. Wrapped text takes the largest size down to <see cref="MinScale"/> at which it fits.
    /// Other text shrinks that far, then breaks if the box has room for a second line, and as a last resort shrinks on.
    /// </summary>
    public bool Fit { get; set; }

    public float MinScale { get; set; } = 0.75f;

    public TextOverflow Overflow { get; set; }

    /// <summary>Off for what players wrote: tags then stand as they were typed.</summary>
    public bool Tags { get; set; } = true;

    /// <summary>Gives every digit a cell of <see cref="DigitCell"/>, so that a counting number does not jitter.</summary>
    public bool EvenDigits { get; set; }

    /// <summary>In text sizes.</summary>
    public float DigitCell { get; set; } = 0.62f;
}
