using System.Security.Cryptography;
using System.Text;

namespace Tidewarden.Wire;

/// <summary>The cipher of request bodies, replies and realtime packets: AES in CBC mode with PKCS7 padding.</summary>
public static class AESUtils
{
    private const int BlockBytes = 16;

    public static string GetAES128CryptKey(string cryptKey) => cryptKey.Length <= BlockBytes ? cryptKey : cryptKey[..BlockBytes];

    /// <summary>The key is the text's UTF-8 bytes, the vector the first 16 of them.</summary>
    /// <exception cref="WireException">No data, or a key of a length that AES does not have.</exception>
    public static byte[] EnCrypt(byte[] rawData, string encryptKey) => WithKeyText(EncryptBytes, rawData, encryptKey, "encrypted");

    /// <exception cref="WireException">No data, cut data, or a wrong key.</exception>
    public static byte[] DeCrypt(byte[] encodeData, string decryptKey) => WithKeyText(DecryptBytes, encodeData, decryptKey, "decrypted");

    public static byte[] EncryptBytes(byte[] rawData, byte[] Key, byte[] IV)
    {
        Require(rawData, "plainText");
        using Aes aes = Create(Key, IV);
        return aes.EncryptCbc(rawData, IV);
    }

    public static byte[] DecryptBytes(byte[] cipherText, byte[] Key, byte[] IV)
    {
        Require(cipherText, nameof(cipherText));
        using Aes aes = Create(Key, IV);
        return aes.DecryptCbc(cipherText, IV);
    }

    private static byte[] WithKeyText(Func<byte[], byte[], byte[], byte[]> cipher, byte[] data, string keyText, string done)
    {
        byte[] key = Encoding.UTF8.GetBytes(keyText);
        if (key.Length is not (16 or 24 or 32))
            throw new WireException($"The cipher key has {key.Length} bytes, not 16, 24 or 32.");
        try
        {
            return cipher(data, key, key[..BlockBytes]);
        }
        catch (Exception e) when (e is CryptographicException or ArgumentException)
        {
            throw new WireException($"The body cannot be {done}: {e.Message}", e);
        }
    }

    private static Aes Create(byte[] Key, byte[] IV)
    {
        Require(Key, nameof(Key));
        Require(IV, nameof(IV));
        var aes = Aes.Create();
        aes.Key = Key;
        return aes;
    }

    private static void Require(byte[]? bytes, string name)
    {
        if (bytes is not { Length: > 0 }) throw new ArgumentNullException(name);
    }
}
