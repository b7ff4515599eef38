using System.Buffers;
using System.Buffers.Text;
using System.Text;

namespace Tidewarden.Wire;

/// <summary>An encrypted request or reply body: Base64 of the cipher bytes, under the first 16 characters of the key.</summary>
public static class BodyCipher
{
    public const int MaxPlainBytes = 12 << 20;

    /// <summary>The longest plain body with a block of padding, in Base64.</summary>
    public const int MaxBodyBytes = (MaxPlainBytes + 16 + 2) / 3 * 4;

    /// <summary>An empty body stays empty, both ways.</summary>
    /// <exception cref="WireException">The key is too short or the body too long.</exception>
    public static byte[] Encrypt(byte[] plain, string key)
    {
        if (plain.Length == 0) return plain;
        WireException.ThrowIfLonger(plain.Length, MaxPlainBytes, "The body");
        return Encoding.ASCII.GetBytes(Convert.ToBase64String(AESUtils.EnCrypt(plain, AESUtils.GetAES128CryptKey(key))));
    }

    /// <exception cref="WireException">The body is too long, no Base64, cut, or made with another key.</exception>
    public static byte[] Decrypt(ReadOnlySpan<byte> body, string key)
    {
        if (body.IsEmpty) return [];
        WireException.ThrowIfLonger(body.Length, MaxBodyBytes, "The encrypted body");
        byte[] cipher = new byte[Base64.GetMaxDecodedFromUtf8Length(body.Length)];
        if (Base64.DecodeFromUtf8(body, cipher, out _, out int length) != OperationStatus.Done)
        {
            throw new WireException("The encrypted body is not Base64.");
        }
        return AESUtils.DeCrypt(cipher[..length], AESUtils.GetAES128CryptKey(key));
    }
}
