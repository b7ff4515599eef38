namespace Tidewarden.Client;

/// <summary>One item of the help tree: a menu if it has children, an answer if it has an answer's text.</summary>
public sealed class SmartFeedBackItemData(string id)
{
    public SmartFeedBackItemData(pb.SmartFeedbackConfig row) : this(row.Index)
    {
        ChildrenIDsString = row.Value;
        QuestionLanguage = TextOf("SmartFeedback.Title.", row.TitleId);
        AnswerLanguage = TextOf("SmartFeedback.Content.", row.ContentId);
    }

    public string ID => id;

    /// <summary>Among its parent's children, from 1.</summary>
    public int Order { get; private set; }

    public string ParentID { get; private set; } = "";

    /// <summary>With "|" between them.</summary>
    public string ChildrenIDsString { get; } = "";

    public string QuestionLanguage { get; } = "";
    public string AnswerLanguage { get; } = "";

    public void SetInfoAsChild(int order, string parentID)
    {
        Order = order;
        ParentID = parentID;
    }

    private static string TextOf(string prefix, string textId) => textId == "" ? "" : Language.GetText(prefix + textId);
}
