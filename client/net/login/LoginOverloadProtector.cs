namespace Tidewarden.Client;

/// <summary>Makes the player wait after every third login that the server did not take, also across restarts.</summary>
public sealed class LoginOverloadProtector
{
    public const int LoginFailTimesToEnableProtect = 3;
    public const long FirstOverloadProtectTime = 10;
    public const long SecondOverloadProtectTime = 30;

    public int LoginFailTimes
    {
        get => Prefs.GetInt(PrefsKeys.LoginFailTimes);
        set
        {
            if (value != LoginFailTimes) Prefs.SetInt(PrefsKeys.LoginFailTimes, value);
        }
    }

    /// <summary>The last failure, by the device's local clock.</summary>
    public long LastLoginTicks
    {
        get => long.TryParse(Prefs.GetString(PrefsKeys.LastLoginTicks), out long ticks) ? ticks : 0;
        set => Prefs.SetString(PrefsKeys.LastLoginTicks, $"{value}");
    }

    public void NotifyLoginFail()
    {
        LastLoginTicks = Clock.LocalNow.Ticks;
        LoginFailTimes++;
    }

    /// <summary>Seconds still to wait; 0 or less for none.</summary>
    public long GetProtectDuration()
    {
        int failures = LoginFailTimes;
        if (failures < LoginFailTimesToEnableProtect || failures % LoginFailTimesToEnableProtect != 0) return 0;
        long wait = failures == LoginFailTimesToEnableProtect ? FirstOverloadProtectTime : SecondOverloadProtectTime;
        return wait - Math.Max(0, (Clock.LocalNow.Ticks - LastLoginTicks) / TimeSpan.TicksPerSecond);
    }

    public bool IsNeedToProtectLogin() => !Utils.IsEditor && GetProtectDuration() > 0;

    /// <summary>A routine: counts the wait down in a top tip.</summary>
    public IEnumerator WaitForProtection()
    {
        long left = GetProtectDuration();
        if (left < 1) yield break;
        TopTip? tip = TopTip.ShowForever(Language.GetText("Login.forbidLogin", left));
        try
        {
            for (; left >= 1; left--)
            {
                tip.Alive()?.UpdateMessage(Language.GetText("Login.forbidLogin", left));
                yield return Wait.Seconds(1.01f);
            }
        }
        finally
        {
            tip.Alive()?.Hide();
        }
    }
}
