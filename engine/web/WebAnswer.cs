using System.Text;

namespace Tidewarden.Engine;

/// <summary>What a server answered.</summary>
public sealed record WebAnswer(int Status, byte[] Body)
{
    public WebAnswer(int status, string body = "") : this(status, Encoding.UTF8.GetBytes(body)) { }
}
