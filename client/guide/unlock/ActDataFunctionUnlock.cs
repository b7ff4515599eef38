namespace Tidewarden.Client;

/// <summary>The entrance at which functions are claimed: itself always locked, and there until the last one is open.</summary>
public sealed class ActDataFunctionUnlock(params ActivityPosition[] positions) : ActivityData("unlock", positions)
{
    public override bool HasUnlock() => false;

    public override bool IsShowAble() => !FucUnlockMgr.Instance.AllUnlock();
}
