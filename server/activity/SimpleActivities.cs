namespace Tidewarden.Server;

/// <summary>The activities that are only a way to a window.</summary>
internal sealed class SimpleActivities : Feature, IActivity
{
    private const string BindAccount = "bindAccount", GroupBanner = "groupBanner";

    /// <summary>For how long a new player is reminded of the group.</summary>
    private const int GroupReminderDays = 7;

    public IEnumerable<string> ActivityIds => [ActivityList.PanelEntrance, BindAccount, "giftCode", GroupBanner];

    public bool List(Player player, ActivityRun run, JsonObject entry)
    {
        if (run.Id == GroupBanner) entry["content"] = GroupReminderDays;
        return run.Id != BindAccount || Get<Accounts>().IsGuest(player);
    }
}
