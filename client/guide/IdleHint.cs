using System.Globalization;

namespace Tidewarden.Client;

/// <summary>Points a newcomer who does nothing at what could be done: spinning, or building.</summary>
internal sealed class IdleHint
{
    private int _idleGuideLimitIslandId, _idleGuideTriggerSecond;
    private Routine? _delayIdleGuideCoroutine;

    /// <summary>What the present page offers comes first.</summary>
    internal static GuideID? Choose(CameraStatus view, bool canSpin, bool canBuild) => view switch
    {
        CameraStatus.Wheel when canSpin => GuideID.ToPlayWheel,
        CameraStatus.Wheel or CameraStatus.Build when canBuild => GuideID.ToBuild,
        CameraStatus.Build when canSpin => GuideID.ToPlayWheel,
        _ => null,
    };

    public void SetupIdleGuideConfig()
    {
        if (DynamicConfig.GetString(DynamicConfigKeys.IdleGuide).Split('|') is not [var island, var seconds, ..]) return;
        _ = int.TryParse(island, CultureInfo.InvariantCulture, out _idleGuideLimitIslandId);
        _ = int.TryParse(seconds, CultureInfo.InvariantCulture, out _idleGuideTriggerSecond);
    }

    public void Check(bool isContentEnabled)
    {
        if (!isContentEnabled)
        {
            _delayIdleGuideCoroutine?.Stop();
            _delayIdleGuideCoroutine = null;
            return;
        }

        if (_delayIdleGuideCoroutine is { IsDone: false } || Global.islandData.islandId >= _idleGuideLimitIslandId) return;
        _delayIdleGuideCoroutine = CoroutineProxy.Start(WaitForIdler());
    }

    private IEnumerator WaitForIdler()
    {
        float since = Time.Now;
        while (Time.Now - Math.Max(since, Input.PointerHeldAt) < _idleGuideTriggerSecond) yield return null;
        if (Global.Camera is not { } camera || GuideMgr.Instance.IsGuidingIncludeOptional) yield break;
        if (Choose(camera.Status, Global.userData.Energy.Value >= 1, BuildMgr.Instance.CanBuildNum >= 1) is { } guide)
            GuideMgr.Instance.ActiveGuide(guide);
    }
}
