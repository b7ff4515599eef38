namespace Tidewarden.Client;

/// <summary>The entrance at which functions are claimed: itself always locked, and there until the last one is open.</summary>
[ActivityRecord(ActivityName.Unlock)]
public sealed class ActDataFunctionUnlock(JsonNode? json) : ActivityData(json)
{
    public override bool HasUnlock() => false;

    public override bool IsShowAble() => !FucUnlockMgr.Instance.AllUnlock();
}
