using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;

namespace Tidewarden.Wire;

/// <summary>
/// The access token of a desktop account: a proof that only its device can make, a point, and the account's name. There is no
/// platform that the server could ask for the name.
/// </summary>
public static class AccountToken
{
    public const int LongestName = 16;

    public static string Create(string name, string deviceId)
    {
        byte[] spelled = Encoding.UTF8.GetBytes(name);
        return $"{Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(deviceId), spelled))}.{Base64Url.EncodeToString(spelled)}";
    }

    /// <summary>Empty for a token of another kind.</summary>
    public static string NameIn(string token) =>
        token.Split('.') is [{ Length: 2 * HMACSHA256.HashSizeInBytes }, var name] && Base64Url.IsValid(name)
            ? Encoding.UTF8.GetString(Base64Url.DecodeFromChars(name))
            : "";
}
