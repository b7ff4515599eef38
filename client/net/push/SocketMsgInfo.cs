namespace Tidewarden.Client;

/// <summary>One message for a websocket: a text or bytes.</summary>
public sealed class SocketMsgInfo
{
    public SocketMsgInfo(string msg) => Msg = msg;

    public SocketMsgInfo(byte[] bytesMsg) => (BytesMsg, SoketMsgType) = (bytesMsg, MsgType.BytesMsg);

    public enum MsgType { StringMsg, BytesMsg }

    public string Msg { get; } = "";
    public byte[] BytesMsg { get; } = [];
    public MsgType SoketMsgType { get; }
    public bool IsBytesMsg => SoketMsgType == MsgType.BytesMsg;
}
