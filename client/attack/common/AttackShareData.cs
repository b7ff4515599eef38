namespace Tidewarden.Client;

/// <summary>The share of a shot that goes to the owner of the building.</summary>
public sealed class DestroyedShareDataFacebook(ShareParam param, PlatformSocialHandlerFacebook handler) : ShareDataFacebook(param, handler)
{
    protected override string? Addressee => (Param.ExtraData as AttackResultData)?.targetIslandData.platformUid;
}

/// <summary>The share of a shot that goes to whoever put up the bounty.</summary>
public sealed class WantedInShareDataFacebook(ShareParam param, PlatformSocialHandlerFacebook handler) : ShareDataFacebook(param, handler)
{
    protected override string? Addressee => (Param.ExtraData as AttackResultData)?.wantedSrcUid;
}
