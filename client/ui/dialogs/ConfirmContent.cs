namespace Tidewarden.Client;

/// <summary>Shows a notice with players' names in the places of its placeholders. A name can open or close no tag.</summary>
public sealed class ConfirmContent : Component
{
    public const string NamePlaceholderText = "<PlaceholderText_{0}>";

    /// <summary>Switched-off texts that are copied.</summary>
    [Bound] public Text defaultText = null!;
    [Bound] public Text? customText;

    private readonly List<Text> _texts = [];
    private Vector2 _contentSize;
    private string? _content;
    private IReadOnlyList<string?>? _nameList;

    public static string GetNamePlaceholderText(int index) => StringUtils.Format(NamePlaceholderText, index);

    public static string RestoreNames(string text, IReadOnlyList<string?>? nameList)
    {
        for (int i = 0; i < nameList?.Count; i++)
            if (nameList[i] is { } name) text = text.Replace(GetNamePlaceholderText(i), Text.Literal(name));
        return text;
    }

    public void SetContent(string content, IReadOnlyList<string?>? nameList = null)
    {
        _content = content;
        _nameList = nameList;
        _contentSize = Rect.Size;
        if (_contentSize == Vector2.Zero) return;
        foreach (Text old in _texts) old.Node.Destroy();
        _texts.Clear();
        AddText(RestoreNames(content.Replace("[", "").Replace("]", "").Replace("$", ""), nameList));
    }

    public Text CreatText(bool isCustomFont)
    {
        Text text = (isCustomFont ? customText ?? defaultText : defaultText).Copy(Node);
        text.Node.SetActive(true);
        return text;
    }

    protected override void Start()
    {
        _contentSize = Rect.Size;
        if (_content is not null) SetContent(_content, _nameList);
    }

    private void AddText(string value)
    {
        Text text = CreatText(isCustomFont: false);
        text.Value = value;
        text.Rect.Size = _contentSize;
        _texts.Add(text);
    }
}
