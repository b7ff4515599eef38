namespace Tidewarden.Server;

/// <summary>A feature with a conversation of its own at the customer service, kept apart by the client's "fbType".</summary>
internal interface ISupportCounter
{
    int FbType { get; }

    /// <summary>The message that tells the client of an answer.</summary>
    string PushType { get; }

    /// <summary>The reply's key for an answer that has not been fetched yet.</summary>
    string MarkKey { get; }
}
