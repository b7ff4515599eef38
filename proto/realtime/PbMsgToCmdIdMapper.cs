using Google.Protobuf;
using pb;

namespace Tidewarden.Wire;

/// <summary>The race's two catalogues as the client sees them, in the plain numbers of a package's header. For any thread.</summary>
public static class PbMsgToCmdIdMapper
{
    /// <summary>0 for a message that cannot be sent.</summary>
    public static uint GetSendMsgCmdId(IMessage message) => (uint)Catalogues.RaceToServer.KeyOf(message.GetType());

    /// <summary>0 for a message that the server never sends.</summary>
    public static uint GetRecvMsgCmdId(IMessage message) => (uint)Catalogues.RaceToClient.KeyOf(message.GetType());

    public static Type? GetSendMsgType(uint cmdId) => Catalogues.RaceToServer.Find((CmdId)cmdId);

    /// <summary>Null for a package that the receiver skips.</summary>
    public static Type? GetRecvMsgType(uint cmdId) => Catalogues.RaceToClient.Find((CmdId)cmdId);
}
