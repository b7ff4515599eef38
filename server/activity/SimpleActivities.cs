namespace Tidewarden.Server;

/// <summary>The activities that are only a way to a window.</summary>
internal sealed class SimpleActivities : Feature, IActivity
{
    private const string BindAccount = "bindAccount";

    public IEnumerable<string> ActivityIds => [BindAccount];

    public bool List(Player player, ActivityRun run, JsonObject entry) => run.Id != BindAccount || Get<Accounts>().IsGuest(player);
}
