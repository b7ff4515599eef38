namespace Tidewarden.Client;

/// <summary>The kinds of entries in the conversation with the customer service: the server's "type", and the index of the template.</summary>
public static class FeedbackType
{
    public const int User = 0;
    public const int Admin = 1;

    /// <summary>Entries of the help tree.</summary>
    public const int QuestDone = 2, QuestAdmin = 2;

    /// <summary>Not a kind of entry, but the number of the toy bank's own conversation: the server's "fbType".</summary>
    public const int EarningOnline = 7;
}

/// <summary>The two answers to whether the help has helped.</summary>
public static class QuestDoneType
{
    public const int Yes = 0;
    public const int No = 1;
}
