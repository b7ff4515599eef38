namespace Tidewarden.Client;

/// <summary>Runs the guides, one at a time.</summary>
public sealed class GuideMgr : PlainSingleton<GuideMgr>
{
    /// <summary>The pop-up that was switched on last; empty once one is switched off.</summary>
    public string CurrentWinName { get; set; } = "";

    /// <summary>A forced guide is running.</summary>
    public bool IsGuideing { get; internal set; }

    /// <summary>A forced guide other than the novice guide is running.</summary>
    public bool IsNotNoviceGuideing { get; internal set; }
}
