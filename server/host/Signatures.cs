using System.Security.Cryptography;
using System.Text;

namespace Tidewarden.Server;

/// <summary>Signs what leaves the server and must come back unchanged. The key is made once for a data folder.</summary>
internal sealed class Signatures : Feature, IListener<ServerStarted>
{
    public void On(ServerStarted news)
    {
        var own = Shared.Get<OwnKey>();
        if (own.Key == "") own.Key = Sessions.NewKey();
    }

    /// <param name="purpose">A signature for one purpose is worth nothing for another.</param>
    public string Sign(string purpose, string text)
    {
        byte[] key = Encoding.UTF8.GetBytes(Shared.Get<OwnKey>().Key);
        return Convert.ToHexStringLower(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes($"{purpose}\n{text}")), 0, 16);
    }

    public bool IsSigned(string purpose, string text, string signature) => Sessions.Same(signature, Sign(purpose, text));

    [Saved("signingKey")]
    private sealed class OwnKey
    {
        public string Key { get; set; } = "";
    }
}
