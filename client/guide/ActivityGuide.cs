namespace Tidewarden.Client;

/// <summary>Base of the guides that lead to an activity's entrance, wherever that stands.</summary>
public abstract class ActivityGuide(GuideID type) : ForceGuideBase(type)
{
    protected IEnumerator StartActivityGuide(string actId, GuideTargetID guideTargetId)
    {
        HashSet<ActivityPosition> positions = ActivityCenterMgr.Instance.GetActDataByID(actId).positionSet;
        if (positions.Overlaps([ActivityPosition.MainTopLeft, ActivityPosition.MainTopRight, ActivityPosition.MainBottomRight]))
            yield return GuideInMainEntrance(guideTargetId);
        else if (positions.Contains(ActivityPosition.ActivityPanel))
            yield return GuideInActivityPanel(actId, guideTargetId);
    }

    protected IEnumerator GuideInMainEntrance(GuideTargetID guideTargetId)
    {
        yield return base.MainGuide();
        yield return WaitForFingerTargetRegister(guideTargetId);
        if (IsExiting) yield break;
        yield return ShowFinger(guideTargetId, guideTargetId);
        yield return WaitFingerClickFinish();
    }

    protected IEnumerator GuideInActivityPanel(string actId, GuideTargetID guideTargetId)
    {
        yield return GuideInMainEntrance(GuideTargetID.ActionActivityEntrance);
        yield return Wait.Seconds(1);
        EventCenter.Invoke(EventNames.MoveToActivityItem, actId);
        yield return WaitForFingerTargetRegister(guideTargetId);
        yield return Wait.Seconds(0.5f);
        yield return ShowFinger(guideTargetId, guideTargetId);
    }
}
