namespace Tidewarden.Client;

/// <summary>Shared wait objects: waiting allocates nothing after the first use of a duration.</summary>
public static class Yielders
{
    public static Wait EndOfFrame => Wait.EndOfFrame;

    public static Wait FixedUpdate => Wait.FixedStep;

    public static Wait GetWaitForSeconds(float seconds) => Wait.Seconds(seconds);
}

public static class WaitFor
{
    /// <summary>A routine of the scene that lasts exactly so many frames.</summary>
    public static Routine Frames(int frames) => CoroutineProxy.Start(WaitForFrames(frames));

    private static IEnumerator WaitForFrames(int frames)
    {
        for (int currentFrame = 0; currentFrame < frames; currentFrame++) yield return null;
    }
}
