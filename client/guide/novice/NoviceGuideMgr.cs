namespace Tidewarden.Client;

/// <summary>The tutorial of a new player: the flags by which it and the features take turns.</summary>
public sealed class NoviceGuideMgr : PlainSingleton<NoviceGuideMgr>
{
    /// <summary>The voyage to the next island has been shown.</summary>
    public bool CompleteFindNewIsland { get; set; }

    /// <summary>The world map waits while it is set.</summary>
    public bool PlayStoryPolt { get; set; }

    /// <summary>The tutorial allows one spin now.</summary>
    public bool CanPlayWheel { get; private set; } = true;

    /// <summary>The tutorial allows one purchase now.</summary>
    public bool CanBuildBuilding { get; set; } = true;

    /// <summary>False while the guide explains a result, whose effect waits for that.</summary>
    public bool IsGuideIntroduceFinish { get; set; } = true;

    public bool IsWheelDestinyEffectDone { get; private set; } = true;

    public void SetCanPlayWheelState(bool canPlay) => CanPlayWheel = canPlay;

    public void SetWheelDestinyEffectPlayStatus(bool done) => IsWheelDestinyEffectDone = done;

    public bool IsSameActionByActionType(GuideActionIdType actionType) => false;

    public bool IsActionFirstShowByResutType(string type) => false;

    public void ResetData() => Reset();
}
