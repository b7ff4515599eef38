namespace Tidewarden.Client;

/// <summary>The tutorial of a new player.</summary>
public sealed class NoviceGuideMgr : PlainSingleton<NoviceGuideMgr>
{
    /// <summary>The tutorial allows one spin now.</summary>
    public bool CanPlayWheel { get; private set; }

    /// <summary>False while the guide explains a result, whose effect waits for that.</summary>
    public bool IsGuideIntroduceFinish { get; set; } = true;

    public void SetCanPlayWheelState(bool canPlay) => CanPlayWheel = canPlay;
}
