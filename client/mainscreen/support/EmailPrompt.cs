using System.Globalization;

namespace Tidewarden.Client;

/// <summary>How often the player may still be asked for an e-mail address, stored as "today|in all|when that was written".</summary>
internal sealed class EmailPrompt
{
    private int _dayRemainTimes = 1, _totalRemainTimes = 3;

    public bool IsDue => Global.BindEmail == "" && _dayRemainTimes != 0 && _totalRemainTimes != 0;

    private static long LocalSeconds => Clock.LocalNow.Ticks / TimeSpan.TicksPerSecond;

    public void OnGetSubmitEmaliInfo()
    {
        string[] parts = UserPrefs.GetString(PrefsKeys.SubmitEmaliInfo).Split('|', StringSplitOptions.RemoveEmptyEntries);
        if (parts.Length == 0)
        {
            _dayRemainTimes = DynamicConfig.GetInt(DynamicConfigKeys.SubmitEmaliDayRemainTimes);
            _totalRemainTimes = DynamicConfig.GetInt(DynamicConfigKeys.SubmitEmaliTotalRemainTimes);
            return;
        }

        long Part(int index) => long.TryParse(parts.ElementAtOrDefault(index), CultureInfo.InvariantCulture, out long number) ? number : 0;

        _dayRemainTimes = Math.Abs(LocalSeconds - Part(2)) >= NewDays.SecondPerDay ? 1 : (int)Part(0);
        _totalRemainTimes = (int)Part(1);
    }

    /// <summary>Asking uses a time up, whatever the answer.</summary>
    public void Show(int openType, Action<bool>? callback)
    {
        if (!IsDue)
        {
            callback?.Invoke(false);
            return;
        }

        if (_dayRemainTimes > 0) _dayRemainTimes--;
        if (_totalRemainTimes > 0) _totalRemainTimes--;
        callback?.Invoke(true);
        UpdateSubmitEmailRemainTimes();
        UIManager.Open(WinID.SubmitEmailPanel, openType);
    }

    public IEnumerator SubmitEmail(string emial, int openType, Action<bool>? callback)
    {
        HTTPOperation request = HTTP.Submit(URLs.SubmitEmail, new Form { ["email"] = emial, ["type"] = openType });
        yield return request;
        UpdateSubmitEmailRemainTimes();
        callback?.Invoke(request.GetJsonData().GetRequestRet() == 0);
    }

    private void UpdateSubmitEmailRemainTimes() =>
        UserPrefs.SetString(PrefsKeys.SubmitEmaliInfo, FormattableString.Invariant($"{_dayRemainTimes}|{_totalRemainTimes}|{LocalSeconds}"));
}
