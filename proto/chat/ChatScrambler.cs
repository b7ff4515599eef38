using System.Text;

namespace Tidewarden.Wire;

/// <summary>The scrambling of the sender's profile in a chat message. It is a format, not a protection: every client has the key.</summary>
public static class ChatScrambler
{
    /// <summary>Combines each UTF-16 unit with the key's. Only an ASCII key is sure to keep surrogate pairs whole.</summary>
    public static string XOR(string text, string key)
    {
        ArgumentException.ThrowIfNullOrEmpty(key);
        char[] units = text.ToCharArray();
        for (int i = 0; i < units.Length; i++) units[i] ^= key[i % key.Length];
        return new string(units);
    }

    /// <exception cref="WireException">The result fits no chat frame.</exception>
    public static string Encode(string text, string key)
    {
        string scrambled = Convert.ToBase64String(Encoding.UTF8.GetBytes(XOR(text, key)));
        WireException.ThrowIfLonger(scrambled.Length, ChatFrame.MaxBytes, "The scrambled text");
        return scrambled;
    }

    /// <exception cref="WireException">Too long, or no Base64.</exception>
    public static string Decode(string scrambled, string key)
    {
        WireException.ThrowIfLonger(scrambled.Length, ChatFrame.MaxBytes, "The scrambled text");
        byte[] bytes = new byte[scrambled.Length];
        return Convert.TryFromBase64String(scrambled, bytes, out int length)
            ? XOR(Encoding.UTF8.GetString(bytes, 0, length), key)
            : throw new WireException("The scrambled text is not Base64.");
    }
}
