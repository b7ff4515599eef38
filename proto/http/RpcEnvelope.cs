using Google.Protobuf;
using pb;

namespace Tidewarden.Wire;

/// <summary>A remote call is a <see cref="Rpc"/> in Base64 in one form field; its reply is the bytes of another.</summary>
public static class RpcEnvelope
{
    public const string Path = "gateway/rpc";
    public const string FormField = "rpcData";
    public const int MaxBytes = BodyCipher.MaxPlainBytes;

    public static CMD ReplyOf(CMD request) => request + 1;

    /// <exception cref="WireException">The message is too long.</exception>
    public static byte[] Encode(RpcHead head, IMessage? body)
    {
        var rpc = new Rpc { Head = head };
        if (body != null) rpc.Body = body.ToByteString();
        WireException.ThrowIfLonger(rpc.CalculateSize(), MaxBytes, "The remote call");
        return rpc.ToByteArray();
    }

    /// <summary>The envelope, which has a head. Its body is still bytes.</summary>
    /// <exception cref="WireException">Too long, no envelope, or one without a head.</exception>
    public static Rpc Decode(ReadOnlySpan<byte> bytes)
    {
        WireException.ThrowIfLonger(bytes.Length, MaxBytes, "The remote call");
        Rpc rpc = Messages.Parse<Rpc>(bytes);
        return rpc.Head != null ? rpc : throw new WireException("The remote call has no head.");
    }

    /// <summary>Adds an encoded envelope to a form, or to a new one.</summary>
    public static Form ToForm(byte[] envelope, Form? form = null)
    {
        form ??= [];
        form.Add(FormField, Convert.ToBase64String(envelope));
        return form;
    }

    /// <exception cref="WireException">The form carries no envelope.</exception>
    public static Rpc FromForm(Form form)
    {
        string text = form.Find(FormField) ?? throw new WireException($"The form has no field \"{FormField}\".");
        byte[] bytes = new byte[text.Length];
        return Convert.TryFromBase64String(text, bytes, out int length)
            ? Decode(bytes.AsSpan(0, length))
            : throw new WireException($"The field \"{FormField}\" is not Base64.");
    }
}
