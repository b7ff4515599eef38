namespace Tidewarden.Client;

/// <summary>Room to play between two things that come unasked: some spins, or a while in which the player does nothing.</summary>
public static class Breather
{
    private const int Spins = 3;
    private const float IdleSeconds = 12;

    private static int s_spins;
    private static float s_begunAt;

    static Breather()
    {
        LoginEnd.Happened += () =>
        {
            s_spins = 0;
            s_begunAt = 0;
        };
    }

    /// <summary>The next thing may come.</summary>
    public static bool IsOver
    {
        get
        {
            if (!TaskPredicate.IsQuiet()) return false;
            if (s_spins >= Spins) return true;
            float lastMoved = MathF.Max(GameStateMgr.Instance.ContentEnabled.ChangedAt, Input.PointerHeldAt);
            return Time.Now - MathF.Max(s_begunAt, lastMoved) > IdleSeconds;
        }
    }

    /// <summary>At the start of a visit, on a new island, and whenever something that came unasked has gone.</summary>
    public static void Begin()
    {
        s_spins = 0;
        s_begunAt = Time.Now;
    }

    public static void NoteSpin() => s_spins++;
}
