namespace Tidewarden.Client;

/// <summary>The chained padlocks on sealed sectors. Where the player is not looking, they come and go without their animations.</summary>
internal sealed class SealMarkers
{
    private const string Seal = "seal";

    private GameAssetRequest? _requestSealMarker;

    public static void TakeOff(Node sector, bool isLive)
    {
        if (sector.Find(Seal) is not { } marker) return;

        // Under another name, so that the next redraw neither starts this anew nor takes it for a seal.
        marker.Name = "unsealing";
        if (isLive && marker.ActiveInTree) CoroutineProxy.Start(Break(marker));
        else marker.Destroy();
    }

    /// <param name="isStillSealed">Asked once the template is there.</param>
    public IEnumerator Put(Node sector, bool isLive, Func<bool> isStillSealed)
    {
        GameAssetRequest request = _requestSealMarker ??= GameAssets.LoadAsync<Template>("WheelSeal/status");
        while (!request.IsFinished) yield return null;
        if (sector.IsDestroyed || !isStillSealed()) yield break;
        if (sector.Find(Seal) is not null || request.As<Template>()?.Instantiate(sector) is not { } marker) yield break;
        marker.Name = Seal;
        if (!isLive) yield break;
        marker.Require<Skeleton>().Play(Seal);
        AudioPlayer.Instance.PlayWithoutCover("Sealed.mp3");
    }

    public void Release() => _requestSealMarker?.Unload();

    private static IEnumerator Break(Node marker)
    {
        AudioPlayer.Play("WheelUnseal.mp3");
        yield return marker.Require<Skeleton>().Play("Jie");
        marker.Alive()?.Destroy();
    }
}
