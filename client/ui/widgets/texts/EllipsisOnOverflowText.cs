using System.Globalization;

namespace Tidewarden.Client;

/// <summary>Cuts the text beside it short, with two dots, where it is wider than allowed. Set <see cref="text"/>, not the text's value.</summary>
public sealed class EllipsisOnOverflowText : Component
{
    private const int CoarseStep = 128;

    [Bound] private string _ellipsisText = "..";
    [Bound] private string? _sourceText;

    /// <summary>0 takes the width of the rectangle, and follows it.</summary>
    [Bound] public float MaxWidth { get; set; }

    [Bound] public bool DetectSizeAutomatically { get; set; }

    /// <summary>The whole text.</summary>
    public string text
    {
        get => _sourceText ?? "";
        set
        {
            _sourceText = value;
            UpdateText();
        }
    }

    private Text Target => field ??= Node.Require<Text>();

    public void UpdateText()
    {
        if (MaxWidth <= 0)
        {
            DetectSizeAutomatically = true;
            MaxWidth = Rect.Width;
        }
        if (_sourceText is not null)
            Target.Value = Target.Measure(_sourceText).X <= MaxWidth ? _sourceText : Shortened(_sourceText);
    }

    protected override void Awake() => UpdateText();

    protected override void OnRectChanged()
    {
        if (!DetectSizeAutomatically) return;
        MaxWidth = Rect.Width;
        UpdateText();
    }

    private string Shortened(string whole)
    {
        // Letters as a reader counts them: no cut goes between a letter and its marks, or through an emoji.
        int[] starts = StringInfo.ParseCombiningCharacters(whole);
        int kept = starts.Length - 1;
        while (kept >= CoarseStep && !Fits(kept - CoarseStep)) kept -= CoarseStep;
        while (kept > 0 && !Fits(kept)) kept--;
        return kept > 0 ? Cut(kept) : "";

        string Cut(int letters) => whole[..starts[letters]] + _ellipsisText;
        bool Fits(int letters) => Target.Measure(Cut(letters)).X <= MaxWidth;
    }
}
