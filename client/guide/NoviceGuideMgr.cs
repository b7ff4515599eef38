namespace Tidewarden.Client;

/// <summary>Leads a new player through the first minutes.</summary>
public sealed class NoviceGuideMgr : PlainSingleton<NoviceGuideMgr>
{
    /// <summary>False while the guide explains a result, whose effect waits for that.</summary>
    public bool IsGuideIntroduceFinish { get; set; } = true;
}
