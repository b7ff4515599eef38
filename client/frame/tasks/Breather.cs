namespace Tidewarden.Client;

/// <summary>Room to play between two things that come unasked: some spins, or a while in which the player does nothing.</summary>
public static class Breather
{
    private const int Spins = 3;
    private const float IdleSeconds = 12;

    private static int s_spins, s_spinsInARow;
    private static float s_begunAt;
    private static double s_spunAt;

    static Breather()
    {
        LoginEnd.Happened += () =>
        {
            s_spins = 0;
            s_spinsInARow = 0;
            s_begunAt = 0;
            s_spunAt = 0;
        };
    }

    private static bool HasWindowGoneSinceSpin => PopupMgr.Instance.HiddenAt > s_spunAt;

    /// <summary>
    /// Only spins without a window between them count, so that what comes does not follow on a reward. Without energy there is nothing left to
    /// disturb: whoever has spun all evening and never rested hears of it then.
    /// </summary>
    private static int SpinsThatCount => Global.userData.Energy.Value < 1 ? s_spins : HasWindowGoneSinceSpin ? 0 : s_spinsInARow;

    /// <summary>The next thing may come.</summary>
    public static bool IsOver
    {
        get
        {
            if (!TaskPredicate.IsQuiet()) return false;
            if (SpinsThatCount >= Spins) return true;
            float lastMoved = MathF.Max(GameStateMgr.Instance.ContentEnabled.ChangedAt, Input.PointerHeldAt);
            return Time.Now - MathF.Max(s_begunAt, lastMoved) > IdleSeconds;
        }
    }

    /// <summary>At the start of a visit, on a new island, and whenever something that came unasked has gone.</summary>
    public static void Begin()
    {
        s_spins = 0;
        s_spinsInARow = 0;
        s_begunAt = Time.Now;
    }

    public static void NoteSpin()
    {
        if (HasWindowGoneSinceSpin) s_spinsInARow = 0;
        s_spinsInARow++;
        s_spins++;
        s_spunAt = Clock.Uptime;
    }
}
