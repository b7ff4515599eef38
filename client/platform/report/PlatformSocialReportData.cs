namespace Tidewarden.Client;

/// <summary>The record of a share, an invitation or a quiet message.</summary>
public sealed class PlatformSocialReportData(ShareType type, ReportSocialType socialType, ShareActive shareActive) : ReportDataBase(TableName)
{
    public const string TableName = "t_user_shareaction";

    private ShareOpenType _openType;
    private SocialDestination _destination;
    private PlatformSocialResult? _resultData;

    public ShareType Type { get; set; } = type;
    public SocialResult Result { get; set; }
    public ShareActive ActiveType { get; set; } = shareActive;

    /// <summary>The recipients' ids, but only for messages that ask friends to come back to the game.</summary>
    private string Recipients
    {
        get
        {
            bool isRecall = socialType == ReportSocialType.Quiet && Type is ShareType.recall or ShareType.RecruitmentRecall;
            return isRecall ? string.Join(',', _resultData?.To ?? []) : "";
        }
    }

    public void SetOpenType(ShareOpenType openType) => _openType = openType;

    public void SetResult(SocialDestination destination, SocialResult result, PlatformSocialResult? resultData)
    {
        _destination = destination;
        Result = result;
        _resultData = resultData;
    }

    public override string FormatContent() =>
        Join(PlayerBlock(), _openType, ActiveType, Type, _destination, _resultData?.SendCount ?? 0, socialType, Result, Recipients);

    public override string ToString() => FormatContent();
}
