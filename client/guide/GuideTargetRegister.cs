namespace Tidewarden.Client;

/// <summary>Makes its node a guide's target for as long as it is switched on.</summary>
public sealed class GuideTargetRegister : Component
{
    [Bound] public GuideTargetID targetid;
    [Bound] public GuideTargetType targetType;

    public Node trans => Node;

    protected override void OnEnable() => GuideMgr.Instance.RegisterTarget(this);

    protected override void OnDisable() => GuideMgr.Instance.RemoveRegisterTarget(this);
}
