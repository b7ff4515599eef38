namespace Tidewarden.Client;

/// <summary>The lottery's button.</summary>
public sealed class SceneSubsidyEntrance_Lottery : SceneSubsidyEntrance
{
    [Bound] private Node _redPoint = null!;

    protected override IEnumerator DoRefreshStatus(bool isOnAppear)
    {
        _redPoint.SetActive(SceneSubsidyMgr.Instance.IsTriggerAble(SceneSubsidyType.Lottery));
        return base.DoRefreshStatus(isOnAppear);
    }
}
