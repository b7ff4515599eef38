namespace Tidewarden.Client;

/// <summary>The event that rewards a single purchase.</summary>
public sealed class SingleRechargeMgr : ComponentSingleton<SingleRechargeMgr>
{
    /// <summary>The pid that the event shows for a type; empty when there is none.</summary>
    public string GetCurShowKey(string type) => "";
}
