namespace Tidewarden.Client;

/// <summary>The usual conditions of tasks.</summary>
public static class TaskPredicate
{
    /// <summary>So long the coins of a spin fly, and so soon somebody who goes on spinning presses again.</summary>
    private const float RestSeconds = 1.5f;

    /// <summary>Whoever can pay for a building looks at the cards for longer, and what came over them would get that press.</summary>
    private const float ChoiceSeconds = 6;

    public static bool IsAlmostPlayOrIsland() => Global.Camera?.IsAlmostPlayOrIsland ?? false;

    /// <summary>Some page of the main screen can be used: no spin, no round and no window takes the player's attention.</summary>
    public static bool IsPageFree() => IsAlmostPlayOrIsland() && GameStateMgr.Instance.ContentEnabled;

    public static bool CameraAtPlay() => Global.Camera != null && NavigationMgr.Instance?.IsOnWheelPage == true;

    public static bool CameraAtIsland() => Global.Camera != null && NavigationMgr.Instance?.IsOnBuildPage == true;

    /// <summary>
    /// The player rests at the wheel or on the island: presses nothing, and nothing spins, sails, covers the page or leads through it.
    /// Whatever the player has not asked for waits for such a moment.
    /// </summary>
    public static bool IsQuiet() => (CameraAtPlay() || CameraAtIsland()) && !Global.Camera!.IsPlaying
        && !GuideMgr.Instance.IsNotNoviceGuideing && !WheelButtonMgr.Instance.IsAutoPlay
        && GameStateMgr.Instance.ContentEnabled is { Value: true } content
        && Time.Now - Math.Max(content.ChangedAt, Input.PointerHeldAt)
            > (CameraAtIsland() && BuildMgr.Instance.CanBuildNum > 0 ? ChoiceSeconds : RestSeconds);
}
