namespace Tidewarden.Client;

/// <summary>The fireworks over a finished island. They play once, and then the component removes itself.</summary>
public sealed class BuildEffect : Component
{
    private const float Seconds = 2, VoiceDelay = 1.6f;

    private GameAssetRequest? _effectRequest;

    public void Play() => Run(Show());

    protected override void OnDestroy() => _effectRequest?.Unload();

    private static void Congratulate()
    {
        if (!Global.userData.IsOnNoviceGuide && Global.islandData.islandId == 1)
            GuideAudioPlayer.Instance.PlayBuildFinishAudio();
    }

    private IEnumerator Show()
    {
        yield return _effectRequest ??= GameAssets.LoadAsync<Template>("Effects/Effect_Build/BuildEffect");
        Node? effect = _effectRequest.As<Template>()?.Instantiate(Node, active: false);
        yield return Wait.EndOfFrame;
        AudioPlayer.Play("BuildEffect.mp3");
        effect?.SetActive(true);
        After(VoiceDelay, Congratulate);
        yield return Wait.Seconds(Seconds);
        effect?.Destroy();
        Destroy();
    }
}
