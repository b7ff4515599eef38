using Google.Protobuf;

namespace Tidewarden.Server;

/// <summary>An endpoint's answer. The gateway writes it as JSON, bare protobuf or a remote call's reply, as the request demands.</summary>
internal sealed class Reply(ZALT_ERR code, IMessage? message = null)
{
    public ZALT_ERR Code => code;

    public IMessage? Message => message;

    public JsonObject Body { get; } = new() { ["ret"] = (int)code };

    /// <summary>Puts a value beside "ret".</summary>
    public Reply Beside(string key, object value)
    {
        Body[key] = Json.From(value);
        return this;
    }

    /// <summary>Puts all members of an anonymous object or a JSON object beside "ret".</summary>
    public Reply Beside(object members)
    {
        Body.With(members);
        return this;
    }
}
