using System.Security.Cryptography;
using System.Text;

namespace Tidewarden.Wire;

/// <summary>The headers of an encrypted request. They are always signed with the built-in key, whichever key the body has.</summary>
public static class RequestSignature
{
    public const string UidHeader = "Zalt-Uid";
    public const string VersionHeader = "Zalt-Version";
    public const string SignHeader = "Zalt-Sign";

    /// <summary>The cipher's version, the value of <see cref="VersionHeader"/>.</summary>
    public const string Version = "2.0";

    /// <summary>The value of <see cref="SignHeader"/>, from those of the other two headers and the server path.</summary>
    public static string Sign(string builtInKey, string uid, string version, string path)
    {
        string text = AESUtils.GetAES128CryptKey(builtInKey) + uid + version + FunctionName(path);
        return Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text)));
    }

    public static bool Verify(string sign, string builtInKey, string uid, string version, string path) =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(sign), Encoding.UTF8.GetBytes(Sign(builtInKey, uid, version, path)));

    /// <summary>The first two parts of a path: "watchGo/pass/info" gives "watchGo_pass".</summary>
    public static string FunctionName(string path)
    {
        string[] parts = path.Split('/');
        return parts.Length < 2 ? path : $"{parts[0]}_{parts[1]}";
    }
}
