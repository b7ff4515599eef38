namespace Tidewarden.Client;

/// <summary>The targets of a seal.</summary>
public sealed class SealInfo
{
    public SealTargetData? randomTarget;
    public List<SealTargetData> listRevange = [], listFriends = [];
}

/// <summary>A player whose wheel can be sealed.</summary>
public sealed class SealTargetData : AttackTargetData
{
    public SealWheelInfo wheelInfo = new();
}
