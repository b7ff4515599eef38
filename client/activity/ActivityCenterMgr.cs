namespace Tidewarden.Client;

/// <summary>The list of running activities.</summary>
public sealed class ActivityCenterMgr : ComponentSingleton<ActivityCenterMgr>
{
    public bool IsActivityShow(string activityName) => false;
}
