namespace Tidewarden.Client;

/// <summary>
/// A new day brings new events, gifts, offers and limits, and a login brings them all. So the first quiet minute at the wheel after the
/// server's midnight logs the player in anew. For whoever plays on without one, some quiet seconds do after a while. In a game that nobody
/// has touched for as long as a long pause the login waits for the player's return, as after a pause: its gifts and offers are for somebody.
/// </summary>
internal sealed class NewDayLogin
{
    private const float QuietSeconds = 60, PatientSeconds = 600, LeastQuietSeconds = 6;

    private bool _isDue;
    private float _touchedAt = Time.Now, _dueSince, _quietSince;

    private static bool IsTouched => Input.PointerHeld || Input.PointerDelta != default || Input.Wheel != 0 || Input.Typed.Count > 0;

    private bool IsLeftAlone => Time.Now - _touchedAt >= DynamicConfig.GetInt(DynamicConfigKeys.ReloginTime);

    public void OnNewDay()
    {
        _isDue = true;
        _dueSince = Time.Now;
        _quietSince = Time.Now;
    }

    /// <summary>A spin counts as a touch, also in auto play; a round that waits for a choice does not.</summary>
    public void OnSpin() => _touchedAt = Time.Now;

    /// <summary>The login page may have stood open over midnight. If midnight came after the server's answer, another login is due.</summary>
    public void OnLogin()
    {
        long sinceMidnight = NewDays.SecondPerDay - NewDays.UpdateRemainTime();
        if (UserData.ServerTime - Global.userData.LoginTimeStamp <= sinceMidnight) _isDue = false;
        else OnNewDay();
    }

    /// <summary>To be called every frame.</summary>
    public void Check()
    {
        bool isTouched = IsTouched, isReturn = isTouched && IsLeftAlone;
        if (isTouched) _touchedAt = Time.Now;
        if (!_isDue) return;
        if (isTouched || !NavigationMgr.Instance.IsOnWheelPage || !TaskPredicate.IsQuiet() || TaskManager.Instance.IsPause())
            _quietSince = Time.Now;
        float secondsToWait = Time.Now - _dueSince < PatientSeconds ? QuietSeconds : LeastQuietSeconds;
        if (!isReturn && (IsLeftAlone || Time.Now - _quietSince < secondsToWait)) return;
        if (Global.gameStatus != GameStatus.Playing || Global.userData.IsOnNoviceGuide) return;
        _isDue = false;
        LoginMgr.Instance.ReloginByLastLoginType();
    }
}
