namespace Tidewarden.Client;

/// <summary>A link's part of one line, in the text's own space.</summary>
public readonly record struct RichTextEvent(Box rect, string name, string? parameter);

/// <summary>The lines under a rich text, one for each line that an underlined stretch touches, and the links among them.</summary>
internal sealed class RichTextUnderlines(RichText text)
{
    private readonly List<Image> _lines = [];
    private readonly List<RichTextEvent> _eventList = [];
    private List<RichTextUnderlineTag> _tags = [];
    private int _underlineCount;

    public IReadOnlyList<RichTextEvent> Events => _eventList;

    public void Read(string displayText) => RichTextContentParser.Parse(displayText, out _tags);

    public void Place()
    {
        _eventList.Clear();
        _underlineCount = 0;
        foreach (RichTextUnderlineTag tag in _tags) Apply(tag, text.CharacterBoxes);
        for (int i = 0; i < _lines.Count; i++) _lines[i].Node.SetActive(i < _underlineCount);
    }

    /// <summary>The lines' nodes go with the text's other children.</summary>
    public void Clear()
    {
        _lines.Clear();
        _eventList.Clear();
    }

    public RichTextEvent? LinkAt(Vector2 local)
    {
        for (int i = _eventList.Count - 1; i >= 0; i--)
            if (_eventList[i].rect.Contains(local)) return _eventList[i];
        return null;
    }

    // A single character is never underlined.
    private void Apply(RichTextUnderlineTag tag, ReadOnlySpan<Box> boxes)
    {
        if (tag.end == tag.start || tag.end >= boxes.Length) return;
        Box segment = boxes[tag.start];
        for (int k = tag.start + 1; k <= tag.end; k++)
        {
            Box box = boxes[k], before = boxes[k - 1];
            if (box.Center.X < before.Right && box.Center.Y < before.Bottom)
            {
                Emit(tag, segment);
                segment = box;
            }
            else if (!box.IsEmpty && !char.IsWhiteSpace(text.DisplayText[k]))
            {
                segment = Box.Between(Vector2.Min(segment.Min, box.Min), Vector2.Max(segment.Max, box.Max));
            }
        }

        Emit(tag, segment);
    }

    private void Emit(RichTextUnderlineTag tag, Box segment)
    {
        if (segment.IsEmpty) return; // cut off with the end of the text
        if (tag.eventName is { } name) _eventList.Add(new RichTextEvent(segment, name, tag.eventParameter));
        if (_underlineCount == _lines.Count)
        {
            Node made = RichTextAssetsMgr.Instance?.GetLineAsset().Copy(text.Node) ?? RichTextAssetsMgr.CreateLine(text.Node);
            _lines.Add(text.Adopt(made).Require<Image>());
        }

        Image line = _lines[_underlineCount];
        _underlineCount++;
        line.Color = tag.color;
        line.Rect.Size = new Vector2(segment.Width, tag.height);
        line.Rect.AnchoredPosition = new Vector2(segment.Center.X, segment.Bottom - tag.height / 2) - text.Rect.Area.Center;
    }
}
