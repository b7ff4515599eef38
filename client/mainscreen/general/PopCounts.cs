using System.Globalization;

namespace Tidewarden.Client;

/// <summary>How often things have happened to the player today, stored as "date|count". Pop-ups count by the device's day.</summary>
public static class PopCounts
{
    private const string ShortCutPrefix = "NoMoneyEngryPopTimes_", UseOutPrefix = "PropertyUseOutCount_";

    internal static string DeviceDay => Clock.LocalNow.ToString("d", CultureInfo.InvariantCulture);

    extension(GameGeneralMiniLogicMgr manager)
    {
        /// <summary>The friends' window has opened by itself as often today as it may.</summary>
        public bool IsReachPopFriendSendEnergyTimesLimit =>
            manager.GetPopFriendSendEnergyTimes() >= FriendSendEnergyMgr.Instance.AutoPopDailyLimitTimes;

        public int GetPopFriendSendEnergyTimes() => Read(PrefsKeys.AutoPopFriendSendEnergy, DeviceDay);

        public void RecordPopFriendSendEnergyTimes() => Add(PrefsKeys.AutoPopFriendSendEnergy, DeviceDay, 1);

        public void ResetPopFriendSendEnergyTimes() => UserPrefs.DeleteKey(PrefsKeys.AutoPopFriendSendEnergy);

        public int GetPopTimes(ShortCutPopType typeKey) => Read(ShortCutPrefix + typeKey, DeviceDay);

        /// <summary>Also true for a type that is switched off. A daily limit of 0 is none.</summary>
        public bool IsReachPopTimesLimit(ShortCutPopType typeKey) =>
            ShortCutManager.Instance.GetPopConfigInfoByPopType(typeKey) is { } config
            && (!config.OpenStatus || (config.DailyLimitTimes != 0 && manager.GetPopTimes(typeKey) >= config.DailyLimitTimes));

        public void RecordPopTimes(ShortCutPopType typeKey)
        {
            if (ShortCutManager.Instance.GetPopConfigInfoByPopType(typeKey) is { DailyLimitTimes: not 0 })
                Add(ShortCutPrefix + typeKey, DeviceDay, 1);
        }

        public int GetPopBindAccountTimes(string sceneKey) => Read(PrefsKeys.PopBindAccountTimes + sceneKey, DeviceDay);

        /// <summary>Whether a guest may be asked for an account in this scene once more today.</summary>
        public bool IsNeedShowBindAccount(string sceneKey, DynamicConfigKeys timesLimitConfigKeys) =>
            manager.IsReachPlatformBonusIsland && manager.GetPopBindAccountTimes(sceneKey) < DynamicConfig.GetInt(timesLimitConfigKeys);

        public void RecordPopBindAccountTimes(string sceneKey) => Add(PrefsKeys.PopBindAccountTimes + sceneKey, DeviceDay, 1);

        /// <summary>How often the property has run out on this day of the server, with the increment.</summary>
        public int CalculateAndRecordPropertyUseOutCount(string propertyName, int increment) =>
            Add(UseOutPrefix + propertyName, Utils.GetDate("yyyyMMdd"), increment);
    }

    internal static int Read(string key, string today) =>
        UserPrefs.GetString(key).Split('|') is [var day, var count, ..] && day == today ? StringUtils.NumberOrZero(count) : 0;

    internal static int Add(string key, string today, int increment)
    {
        int count = Read(key, today) + increment;
        UserPrefs.SetString(key, $"{today}|{count}");
        return count;
    }
}
