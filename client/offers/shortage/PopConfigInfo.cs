using static Tidewarden.Client.StringUtils;

namespace Tidewarden.Client;

/// <summary>What may pop up for a player who has run out of energy or coins.</summary>
public enum ShortCutPopType { QuickPay, GiftBag, VipSubsucription, Invite }

/// <param name="DailyLimitTimes">0 for no limit.</param>
public sealed record PopConfigInfo(ShortCutPopType PopType, bool OpenStatus, int DailyLimitTimes, int Priority)
{
    /// <summary>From a setting with "open,limit,priority" for each type, and "|" between them. Null when it has none for this one.</summary>
    public static PopConfigInfo? Read(string setting, ShortCutPopType type) =>
        setting.Split('|').ElementAtOrDefault((int)type)?.Split(',') is [var open, var limit, var priority, ..]
            ? new PopConfigInfo(type, NumberOrZero(open) == 1, NumberOrZero(limit), NumberOrZero(priority))
            : null;
}
