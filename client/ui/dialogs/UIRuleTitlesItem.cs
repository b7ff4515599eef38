namespace Tidewarden.Client;

/// <summary>A numbered title with its lines. The first child is the title's row; the others are lines.</summary>
public sealed class UIRuleTitlesItem : Component
{
    [Bound] public Text indexText = null!;
    [Bound] public Text titleText = null!;

    [Bound] private Template _contentItem = null!;

    public void InitTitle(int index, string detail)
    {
        indexText.Value = $"{index}.";
        titleText.Value = detail;
    }

    public void AddContent(string content) => SetLine(_contentItem.Instantiate(Node), content);

    /// <summary>Puts something else between the lines.</summary>
    public void Insert(Node insert, int afterLines)
    {
        insert.SetParent(Node);
        insert.SiblingIndex = 1 + afterLines;
    }

    public void InitContents(string[] content)
    {
        for (int i = 0; i < content.Length; i++)
        {
            if (i + 1 < Node.Children.Count) SetLine(Node.Children[i + 1], content[i]);
            else AddContent(content[i]);
        }

        HideExtraContentItem(content.Length);
    }

    public void HideExtraContentItem(int contentsLength)
    {
        foreach (Node line in Node.Children.Skip(contentsLength + 1)) line.SetActive(false);
    }

    // At once, or a refill in the same frame would reuse lines that are about to go.
    public void ClearContentChildren()
    {
        while (Node.Children is [_, .., var last]) last.DestroyNow();
    }

    private static void SetLine(Node line, string content)
    {
        line.SetActive(true);
        line.Require<Text>("detail").Value = content;
    }
}
