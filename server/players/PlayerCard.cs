namespace Tidewarden.Server;

/// <summary>What others may see of a player, at one moment.</summary>
internal sealed record PlayerCard(
    int Uid, string Name, int Head, int HeadFrame, bool IsMale, string Country, bool IsMadeUp, long VipUntil, long SignedInAt,
    int IslandId, long Stars)
{
    private const long Month = 30L * ServerClock.SecondsADay;

    public int StarSign { get; init; }

    /// <inheritdoc cref="Player.IsNovice"/>
    public bool IsNovice { get; init; }
    public long AwayUntil { get; init; }

    /// <summary>Built on the present island.</summary>
    public int Levels { get; init; }
    public UnionBadge? Union { get; init; }

    /// <summary>A made-up player who stays away for days does nothing and answers nobody.</summary>
    public bool IsAway(long now) => AwayUntil > now;

    /// <summary>A real player who has come within a month. Where several share a server, these stand first.</summary>
    public bool IsRegular(long now) => !IsMadeUp && now - SignedInAt < Month;

    /// <summary>The subscribers' frame comes off when the subscription ends.</summary>
    public int FrameAt(long now) => HeadFrame == HeadFrames.Subscribers && VipUntil <= now ? HeadFrames.Usual : HeadFrame;

    /// <summary>The keys that the client reads a player's profile from, wherever a reply shows one.</summary>
    public JsonObject Profile(long now) => new()
    {
        ["uid"] = Uid,
        ["name"] = Name,
        ["fbpic"] = "",
        ["cur_pic"] = Head,
        ["avatarFrame"] = FrameAt(now),
        ["sex"] = IsMale ? "m" : "f",
        ["country"] = Country,
        ["star"] = Stars,
        ["isSubscribed"] = VipUntil > now ? 1 : 0,
        ["familyId"] = Union?.Id ?? 0,
        ["familyName"] = Union?.Name ?? "",
        ["icon"] = Union?.Flag ?? 0,
    };

    /// <summary>The same for a protobuf reply.</summary>
    public userInfoBasic BasicInfo(long now) => new()
    {
        Uid = Uid, Name = Name, CurPic = Head, AvatarFrame = FrameAt(now), Sex = IsMale ? "m" : "f", Star = (int)Stars,
        IsSubscribed = VipUntil > now ? 1 : 0, FamilyName = Union?.Name ?? "", Icon = Union?.Flag ?? 0,
    };
}
