namespace Tidewarden.Client;

/// <summary>A sound that is heard until it is stopped.</summary>
/// <param name="lowersMusic">The music is down for as long.</param>
internal sealed class LoopSound(string name, bool lowersMusic = false)
{
    private int? _id;
    private Hold? _music;

    public void Start()
    {
        if (_id is not null) return;
        if (lowersMusic) _music = AudioPlayer.Instance.HoldMusicDown();
        _id = AudioPlayer.Instance.Play(new AudioParms(name).Loop());
    }

    public void Stop()
    {
        _music?.Dispose();
        _music = null;
        if (_id is { } id) AudioPlayer.Existing?.Stop(id);
        _id = null;
    }

    public void Keep(bool on)
    {
        if (on) Start();
        else Stop();
    }
}
