namespace Tidewarden.Client;

/// <summary>Decides which of the player's two volumes applies.</summary>
public enum AudioType { Sound = 0, Music = 1 }

/// <summary>The request to play one clip.</summary>
public sealed class AudioParms(string name = "")
{
    public string name { get; set; } = name;
    public AudioType type { get; set; }

    /// <summary>Seconds, for the caller's own use: it does not cut the clip short.</summary>
    public float duration { get; set; }

    /// <summary>Seconds between the clip being loaded and its start. Below 0 it starts at once, so far into the clip.</summary>
    public float delay { get; set; }

    public bool loop { get; set; }

    public AudioParms Type(AudioType value)
    {
        type = value;
        return this;
    }

    public AudioParms Duration(float seconds)
    {
        duration = seconds;
        return this;
    }

    public AudioParms Delay(float seconds)
    {
        delay = seconds;
        return this;
    }

    public AudioParms Loop()
    {
        loop = true;
        return this;
    }
}
