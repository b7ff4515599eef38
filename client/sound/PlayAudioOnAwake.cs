namespace Tidewarden.Client;

/// <summary>Plays a clip for as long as its node is shown. Silent during login and loading.</summary>
public sealed class PlayAudioOnAwake : Component
{
    private AudioParms _parms = null!;
    private int _audioId = -1;

    [Bound] public string audioName { get; set; } = "";
    [Bound] public AudioType type { get; set; }
    [Bound] public float duration { get; set; }
    [Bound] public float delay { get; set; }
    [Bound] public bool loop { get; set; }

    protected override void Awake() => _parms = new AudioParms(audioName) { type = type, duration = duration, delay = delay, loop = loop };

    protected override void OnEnable()
    {
        if (audioName.Length > 0 && Global.gameStatus == GameStatus.Playing)
            _audioId = AudioPlayer.Instance.Play(_parms);
    }

    protected override void OnDisable() => AudioPlayer.Existing?.Stop(_audioId);
}
