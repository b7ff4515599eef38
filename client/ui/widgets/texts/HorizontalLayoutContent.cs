namespace Tidewarden.Client;

/// <summary>Aligns a row once, when its text is there: to the top if the text is as tall as the row, else to the middle.</summary>
public sealed class HorizontalLayoutContent : Component
{
    private HorizontalLayout? _group;
    private Text? _text;

    protected override void Start()
    {
        _group = Node.Get<HorizontalLayout>();
        _text = Node.GetBelow<Text>();
    }

    protected override void Update()
    {
        if (_group is null || _text is null || _text.Value == "") return;
        Layout.RebuildNow(Node); // a text that was set in this frame still has its old height
        if (_text.Rect.Height == 0 || Rect.Height == 0) return;
        _group.Align = _text.Rect.Height >= Rect.Height ? Alignment.TopLeft : Alignment.Left;
        Enabled = false;
    }
}
