namespace Tidewarden.Client;

/// <summary>The chest of stored prizes. They fly into it, and a tap opens their window.</summary>
public sealed class SceneSubsidyEntrance_Storage : SceneSubsidyEntrance
{
    private const string Opens = "open", Rests = "loop";

    private Skeleton _spine = null!;

    /// <summary>Whether the player has opened the chest. From then on it stays while it holds something, even if no film is loaded.</summary>
    private bool _hasOpened;

    protected override void OnAwake()
    {
        Node spine = _transform.Find("Spine")!;
        spine.AllBelow<PropFlyDestinationAnchor>().First().SetParam("", OnPropFlyDone);
        _spine = spine.Require<Skeleton>();
    }

    protected override bool IsActive() =>
        (_hasOpened || SceneSubsidyMgr.Instance.IsEnableAdTrigger("")) && SceneSubsidyMgr.Instance.GetStorageDataList().Count > 0;

    protected override void OnClick()
    {
        _hasOpened = true;
        CoroutineProxy.Start(UIAdvertisingStorage.Show(null));
    }

    private void OnPropFlyDone()
    {
        _spine.Play(Opens, loop: false);
        _spine.Queue(Rests, loop: true);
    }
}
