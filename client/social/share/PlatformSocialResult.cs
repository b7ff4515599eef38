namespace Tidewarden.Client;

public enum PlatformSocialResultFlag { None, Succ, Fail, Cancel }

/// <summary>The outcome of one share, invitation or quiet message.</summary>
/// <param name="To">The recipients' ids on the platform, where it tells them.</param>
public sealed record PlatformSocialResult(PlatformSocialResultFlag Flag, IReadOnlyList<string>? To = null, string Error = "")
{
    public bool IsSucc => Flag == PlatformSocialResultFlag.Succ;

    public int SendCount => To?.Count ?? 0;
}
