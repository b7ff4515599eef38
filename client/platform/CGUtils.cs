namespace Tidewarden.Client;

/// <summary>The intro film. There is none, so it is ready and over at once.</summary>
public static class CGUtils
{
    public static bool IsPlaying => false;
    public static bool IsPreparing => false;

    public static void Prepare(Action? callBack = null) => callBack?.Invoke();

    public static void Play(float delaySkip)
    {
    }
}
