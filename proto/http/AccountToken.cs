using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;

namespace Tidewarden.Wire;

/// <summary>
/// The access token of a desktop account: a proof that only its data folder can make, the account's name, and the proof that an earlier
/// version sent, with points between them. There is no platform that the server could ask for the name.
/// </summary>
public static class AccountToken
{
    public const int LongestName = 16;

    private const int ProofLength = 2 * HMACSHA256.HashSizeInBytes;

    /// <param name="key">The folder's secret.</param>
    /// <param name="earlierKey">What stood for the device until the folder had a secret.</param>
    public static string Create(string name, string key, string earlierKey) =>
        $"{Proof(name.ToUpperInvariant(), key)}.{Base64Url.EncodeToString(Encoding.UTF8.GetBytes(name))}.{Proof(name, earlierKey)}";

    /// <summary>Empty for a token of another kind.</summary>
    public static string NameIn(string token) =>
        token.Split('.') is [{ Length: ProofLength }, var name, ..] && Base64Url.IsValid(name)
            ? Encoding.UTF8.GetString(Base64Url.DecodeFromChars(name))
            : "";

    /// <summary>
    /// What the server knows the account by, and what an earlier version knew it by. A token of another kind is its own identity, and has no
    /// earlier one.
    /// </summary>
    public static (string Identity, string Earlier) Read(string token) =>
        token.Split('.') is [{ Length: ProofLength } proof, var name, { Length: ProofLength } earlier]
            ? (proof, $"{earlier}.{name}")
            : (token, "");

    private static string Proof(string name, string key) =>
        Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(key), Encoding.UTF8.GetBytes(name)));
}
