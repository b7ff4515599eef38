namespace Tidewarden.Client;

/// <summary>Gives the skeleton beside it the figure that was drawn for the player's language.</summary>
public sealed class LocalizationSpine : Component
{
    [Bound] public string spineName = "";

    private SkeletonData? _skeletonDataAsset;

    /// <summary>When the language has no figure of that name, the one that was set before is gone all the same.</summary>
    public void SetSpine(string name)
    {
        UnloadSpine();
        _skeletonDataAsset = I18NManager.Instance.QueryLocalizedSpine($"{name}_SkeletonData");
        if (_skeletonDataAsset is not null) Node.Get<Skeleton>()?.Data = _skeletonDataAsset;
    }

    public void UnloadSpine()
    {
        if (_skeletonDataAsset is not null) Node.Get<Skeleton>()?.Data = null;
        _skeletonDataAsset = null;
    }

    protected override void Start()
    {
        if (spineName != "") SetSpine(spineName);
    }

    protected override void OnDestroy() => UnloadSpine();
}
