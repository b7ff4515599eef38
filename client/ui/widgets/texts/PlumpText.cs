namespace Tidewarden.Client;

/// <summary>Thick letters: its children are copies of one text, each lower than the next. Their colours are the template's.</summary>
public sealed class PlumpText : Component
{
    private const float StepsInSize = 13, FirstDrop = 1.2f;

    /// <summary>Empty leaves the copies' own text.</summary>
    [Bound] public string key = "";
    [Bound] public int fontSize = 36;
    [Bound] public Alignment anchor = Alignment.Center;

    public string text
    {
        get => Node.Children[0].Require<Text>().Value;
        set
        {
            foreach (Node copy in Node.Children) copy.Require<Text>().Value = value;
        }
    }

    protected override void Awake()
    {
        if (key != "")
        {
            text = Language.GetText(key);
            int size = Language.SizeIn(text);
            if (size > 0) fontSize = size;
        }

        for (int i = 0, count = Node.Children.Count; i < count; i++)
        {
            var copy = Node.Children[i].Require<Text>();
            copy.Size = fontSize;
            copy.Rect.Pivot = new Vector2(0.5f, 1 - anchor.Share().Y);
            copy.Rect.AnchoredPosition = new Vector2(0, -fontSize / StepsInSize * (count - 1 - i) * (i == 0 ? FirstDrop : 1));
        }
    }
}
