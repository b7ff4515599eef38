namespace Tidewarden.Client;

public enum PlatformSocialResultFlag { None, Succ, Fail, Cancel }

/// <summary>The outcome of one share, invitation or quiet message.</summary>
/// <param name="To">The recipients' ids on the platform, where it tells them.</param>
public sealed record PlatformSocialResult(PlatformSocialResultFlag Flag, IReadOnlyList<string>? To = null, string Error = "")
{
    public static readonly PlatformSocialResult Succeeded = new(PlatformSocialResultFlag.Succ), Failed = new(PlatformSocialResultFlag.Fail);

    public PlatformSocialResult(bool isSuccess, bool isCancel, IReadOnlyList<string>? to = null, string error = "")
        : this(
            isSuccess ? PlatformSocialResultFlag.Succ
            : isCancel ? PlatformSocialResultFlag.Cancel
            : PlatformSocialResultFlag.Fail,
            to, error)
    {
    }

    public bool IsSucc => Flag == PlatformSocialResultFlag.Succ;

    public int SendCount => To?.Count ?? 0;

    internal SocialResult ReportValue =>
        IsSucc ? SocialResult.Success
        : Flag == PlatformSocialResultFlag.Cancel ? SocialResult.Cancel
        : SocialResult.Fail;

    public static PlatformSocialResult OfPost(SocialSdkResult answer) =>
        new(answer is { Cancelled: false, Error: "" }, answer.Cancelled, null, answer.Error);

    /// <summary>A request that has reached nobody has failed.</summary>
    public static PlatformSocialResult OfRequest(SocialSdkResult answer) =>
        new(answer is { Cancelled: false, Error: "", To.Count: > 0 }, answer.Cancelled, answer.To, answer.Error);
}
