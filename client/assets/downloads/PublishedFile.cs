using System.Security.Cryptography;
using System.Text;

namespace Tidewarden.Client;

/// <summary>Tables, records, lists and pictures are published as "name-MD5.ending", so their names prove their content.</summary>
internal static class PublishedFile
{
    private const int DigestLength = 32;

    /// <summary>False when the name or address carries a digest and the bytes have another.</summary>
    public static bool Matches(string name, byte[] bytes)
    {
        string stem = Path.GetFileNameWithoutExtension(name.Split('?')[0]);
        string digest = stem[(stem.LastIndexOf('-') + 1)..];
        if (digest.Length != DigestLength || !digest.All(char.IsAsciiHexDigit)) return true;
        return digest.Equals(Convert.ToHexString(MD5.HashData(bytes)), StringComparison.OrdinalIgnoreCase);
    }

    public static string TextOf(byte[] bytes) => Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF');
}
