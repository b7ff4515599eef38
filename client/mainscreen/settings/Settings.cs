namespace Tidewarden.Client;

/// <summary>The player's choices of sound, music and vibration, for the whole device.</summary>
public static class Settings
{
    public const float defaultSound = 0.8f;
    public const float defaultMusic = 0.8f;

    static Settings() => World.Resetting += () => SoundChanged = MusicChanged = null;

    /// <summary>For the audio player: the new value of <see cref="sound"/>.</summary>
    public static event Action<float>? SoundChanged;

    /// <summary>For the audio player: the new value of <see cref="music"/>.</summary>
    public static event Action<float>? MusicChanged;

    /// <summary>0 to 1, and 0 while muted. Setting 0 is ignored, so that unmuting brings the last volume back.</summary>
    public static float sound
    {
        get => soundOff ? 0 : Prefs.GetFloat(nameof(sound), defaultSound);
        set
        {
            if (StoreVolume(nameof(sound), value, defaultSound)) SoundChanged?.Invoke(sound);
        }
    }

    /// <summary>As <see cref="sound"/>.</summary>
    public static float music
    {
        get => musicOff ? 0 : Prefs.GetFloat(nameof(music), defaultMusic);
        set
        {
            if (StoreVolume(nameof(music), value, defaultMusic)) MusicChanged?.Invoke(music);
        }
    }

    public static bool soundOff
    {
        get => Prefs.GetInt(nameof(soundOff)) != 0;
        set
        {
            if (StoreFlag(nameof(soundOff), value, soundOff)) SoundChanged?.Invoke(sound);
        }
    }

    public static bool musicOff
    {
        get => Prefs.GetInt(nameof(musicOff)) != 0;
        set
        {
            if (StoreFlag(nameof(musicOff), value, musicOff)) MusicChanged?.Invoke(music);
        }
    }

    public static bool vibrate
    {
        get => Prefs.GetInt(nameof(vibrate), 1) != 0;
        set => StoreFlag(nameof(vibrate), value, vibrate);
    }

    private static bool StoreVolume(string key, float volume, float fallback)
    {
        volume = Maths.Clamp01(volume);
        if (volume == 0 || volume == Prefs.GetFloat(key, fallback)) return false;
        Prefs.SetFloat(key, volume);
        return true;
    }

    private static bool StoreFlag(string key, bool value, bool old)
    {
        if (value != old) Prefs.SetInt(key, value ? 1 : 0);
        return value != old;
    }
}
