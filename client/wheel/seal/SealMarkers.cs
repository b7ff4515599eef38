namespace Tidewarden.Client;

/// <summary>The chained padlocks on sealed sectors. Where the player is not looking, they come and go without their animations.</summary>
internal sealed class SealMarkers
{
    private const string Seal = "seal";
    private const float SealSeconds = 1;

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
        Node? marker = sector.Find(Seal) ?? request.As<Template>()?.Instantiate(sector);
        if (marker is null) yield break;
        marker.Name = Seal;
        if (isLive) AudioPlayer.Play("Sealed.mp3");
        else marker.Require<Skeleton>().Step(SealSeconds);
    }

    public void Release() => _requestSealMarker?.Unload();

    private static IEnumerator Break(Node marker)
    {
        AudioPlayer.Play("WheelUnseal.mp3");
        yield return marker.Require<Skeleton>().Play("Jie");
        marker.Alive()?.Destroy();
    }
}
