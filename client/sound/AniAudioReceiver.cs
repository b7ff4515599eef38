namespace Tidewarden.Client;

/// <summary>Plays the sounds and guide voices that the events of a clip ask for.</summary>
public sealed class AniAudioReceiver : Component
{
    [Bound] private bool _stopOnDisable;
    private readonly List<int> _playingAudioList = [];

    public void PlayAudio(string audioName) => Keep(AudioPlayer.Play(audioName));

    /// <summary>The music is lowered until the voice has ended.</summary>
    public void PlayGuideAudio(string audioName)
    {
        if (string.IsNullOrEmpty(audioName)) return;
        AudioPlayer player = AudioPlayer.Instance;
        player.DownMusic(1);
        Keep(player.PlayGuide(audioName, _ => player.UpMusic()));
    }

    public void StopAudio()
    {
        foreach (int id in _playingAudioList) AudioPlayer.Existing?.Stop(id);
        _playingAudioList.Clear();
    }

    protected override void OnDisable() => StopAudio();

    private void Keep(int id)
    {
        if (_stopOnDisable) _playingAudioList.Add(id);
    }
}
