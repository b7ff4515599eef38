namespace Tidewarden.Client;

public delegate void PlatformSocialCallback(PlatformSocialResult result);

/// <summary>One share or invitation.</summary>
public sealed record ShareParam(
    ShareType Type, ShareOpenType OpenType, ShareWay ShareWay, ShareActive ActiveType, PlatformSocialCallback? ShareResultCallback = null,
    object? ExtraData = null);

/// <summary>One quiet message to friends of the platform.</summary>
public sealed class QuietMessageParam(
    ShareType type, ShareActive activeType, PlatformSocialCallback? callback, IEnumerable<FriendData>? friends, bool showGeneralResultTips)
{
    public ShareType Type => type;
    public ShareActive ActiveType => activeType;
    public bool ShowGeneralResultTips => showGeneralResultTips;
    public PlatformSocialCallback? QuietResultCallback => callback;

    public List<string> platformIdList { get; private set; } = IdsOf(friends ?? []);

    public void SetupFriendList(IEnumerable<FriendData> recipients) => platformIdList = IdsOf(recipients);

    private static List<string> IdsOf(IEnumerable<FriendData> recipients) => [.. recipients.Select(friend => friend.platformId)];
}

/// <summary>The ways that are open for one type of share.</summary>
public sealed class PlatformSocialSwitchConfig(params ShareWay[] open)
{
    public bool IsDefaultSelect { get; init; }

    public bool IsRewardEnable { get; init; }

    public bool IsShareEnable(ShareWay way) => way == ShareWay.Either ? open.Length > 0 : open.Contains(way);
}
