namespace Tidewarden.Client;

/// <summary>The desktop's question whether the game may send notifications.</summary>
public static class PermissionSheet
{
    /// <summary>A routine. The callback does not come when the player backs out, or when a sheet stands already.</summary>
    public static IEnumerator Ask(Action<bool> answer)
    {
        if (PhoneSheet.IsStanding) yield break;
        yield return PhoneSheet.Ask("Desktop/PermissionSheet", null, isAllowed =>
        {
            if (isAllowed is { } allowed) answer(allowed);
            EventCenter.Invoke(EventNames.PushPermissionAnswered);
        });
    }
}
