namespace Tidewarden.Server;

/// <summary>A feature that stands in the list of running activities.</summary>
internal interface IActivity
{
    /// <summary>This player's entries of the list; none while the activity is not on.</summary>
    IEnumerable<JsonObject> ListFor(Player player);
}

internal sealed class ActivityList : Feature
{
    [Path("action/get/")]
    public Reply List(Player player) =>
        Ok().Beside("lists", new JsonArray([.. Game.All<IActivity>().SelectMany(activity => activity.ListFor(player))]));
}
