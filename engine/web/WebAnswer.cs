using System.Text;

namespace Tidewarden.Engine;

/// <summary>What a server answered. Header names are compared without regard to case.</summary>
public sealed record WebAnswer(int Status, byte[] Body)
{
    public WebAnswer(int status, string body = "") : this(status, Encoding.UTF8.GetBytes(body)) { }

    public Dictionary<string, string> Headers { get; } = new(StringComparer.OrdinalIgnoreCase);
}
