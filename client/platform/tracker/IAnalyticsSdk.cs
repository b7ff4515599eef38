namespace Tidewarden.Client;

/// <summary>What the game asks of the analytics service. Calls return at once and never fail.</summary>
public interface IAnalyticsSdk
{
    void SetCollectionEnabled(bool enabled);

    void SetUserId(string userId);

    /// <param name="parameters">Each value is a text or a whole number.</param>
    void LogEvent(string name, params ReadOnlySpan<(string Name, object Value)> parameters);
}

/// <summary>The events and parameters that the analytics service knows by itself.</summary>
public static class AnalyticsNames
{
    public const string Login = "signed_in";
    public const string TutorialBegin = "tutorial_started";
    public const string TutorialComplete = "tutorial_finished";
    public const string UnlockAchievement = "achievement_unlocked";
    public const string JoinGroup = "group_joined";
    public const string LevelUp = "level_reached";
    public const string EarnVirtualCurrency = "currency_earned";
    public const string SpendVirtualCurrency = "currency_spent";

    public const string AchievementId = "achievement";
    public const string Character = "player";
    public const string Level = "level";
    public const string ItemId = "item";
    public const string ItemCategory = "category";
    public const string Value = "amount";
    public const string VirtualCurrencyName = "currency";
}
