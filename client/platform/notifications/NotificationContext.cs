namespace Tidewarden.Client;

/// <summary>Asks the player to allow notifications.</summary>
public sealed class NotificationContext : PlainSingleton<NotificationContext>
{
    public bool IsReachShowNotificationBuildingLevelCond(int currentLevel) => false;

    public bool IsReachShowNotificationRepireAllCond() => false;

    public void ShowNotification()
    {
    }
}
