using Google.Protobuf;
using pb;

namespace Tidewarden.Client;

/// <summary>Makes the signed-in player's packages, and opens the server's.</summary>
public static class PtlPackageUtil
{
    public static PtlPackage CreatePtlPackage(IMessage protoMsg, uint cmdId, uint seq, bool doSymCrypt, string? symCryptKey)
    {
        NetUtils.AddDefaultProtoFields(protoMsg, default(CMD));
        byte[] body = ProtocolHelper.Serialize(protoMsg)!;
        if (doSymCrypt) body = EncodeWithSymCrypt(body, symCryptKey);
        return new PtlPackage(CreateHeader(body, cmdId, seq), body);
    }

    public static PtlHeader CreateHeader(byte[] body, uint cmdId, uint seq) => PtlHeader.For(body, (uint)Global.userData.uid, cmdId, seq);

    /// <exception cref="WireException">The key does not decrypt it.</exception>
    public static byte[] GetPtlBody(byte[] bodyBytes, bool doSymCrypt, string? symCryptKey) =>
        doSymCrypt ? DecodeWithSymCrypt(bodyBytes, symCryptKey) : bodyBytes;

    public static byte[] EncodeWithSymCrypt(byte[] rawData, string? symCryptKey) => RealtimePacket.Encrypt(rawData, symCryptKey);

    public static byte[] DecodeWithSymCrypt(byte[] rawData, string? symCryptKey) => RealtimePacket.Decrypt(rawData, symCryptKey);
}
