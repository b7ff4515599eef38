namespace Tidewarden.Client;

/// <summary>A look at the next version, for players who have unlocked all of this one. No activity of the server's list uses it.</summary>
public sealed class ActDataPreviewVersion(JsonNode? json) : ActivityData(json)
{
    public string showImg { get; } = json.GetString("content");

    public override bool IsShowAble() => FucUnlockMgr.Instance.AllUnlock();
}
