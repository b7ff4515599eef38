namespace Tidewarden.Client;

/// <summary>
/// Marks a static method that takes the pushed messages of a "msgType". It may ask for the message (a <see cref="JsonObject"/>). If
/// it returns a routine's steps, they run until the scene ends.
/// </summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class PushAttribute(string msgType) : Attribute
{
    public string MsgType => msgType;

    /// <summary>Narrows it to the messages that have this "type".</summary>
    public string? Type { get; init; }
}

/// <summary>
/// Marks a static method that takes the "param" of the server's broadcasts of an id. One that nobody takes is shown in the horn
/// bar, by the text "ServerMsg.StructuredMsg.ID".
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class BroadcastAttribute(int id) : Attribute
{
    public int Id => id;
}
