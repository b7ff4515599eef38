namespace Tidewarden.Server;

/// <summary>Friends and boards stand in the list of activities for their red dots and jumps. They have no entrance of their own.</summary>
internal sealed class FriendActivities : Feature, IActivity
{
    public IEnumerable<string> ActivityIds => ["friend", "rank"];
}
