namespace Tidewarden.Engine;

/// <summary>The caret and the selection of an input field, on a child of its text.</summary>
internal sealed class InputMarks : Graphic
{
    public const float CaretWidth = 2.5f;

    private static readonly Color CaretColor = Color.Hex(0x2E97F0), SelectionColor = CaretColor.WithAlpha(0.3f);

    private Text? _text;
    private int _start, _end;
    private bool _caretShows;

    public InputMarks() => CatchesPointer = false;

    public void Show(Text text, bool focused, int start, int end)
    {
        _text = text;
        _start = start;
        _end = end;
        _caretShows = true;
        Rect.Pivot = text.Rect.Pivot;
        Rect.Fill();
        Enabled = focused;
        MarkChanged();
    }

    public void ShowCaret(bool shows) => Change(ref _caretShows, shows);

    protected override void Build(QuadMesh mesh)
    {
        if (_text == null) return;
        if (_start == _end && _caretShows)
            mesh.Add(Grown(_text.CaretAt(_start)) with { Width = CaretWidth }, sprite: null, CaretColor);
        foreach (Box box in _text.CharacterBoxes[_start.._end])
            if (!box.IsEmpty) mesh.Add(Grown(box), sprite: null, SelectionColor);
    }

    private static Box Grown(Box box) => box.Inset(new Edges(0, -2, 0, -2));
}
