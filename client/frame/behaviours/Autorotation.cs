namespace Tidewarden.Client;

/// <summary>Turns its node about any axes.</summary>
public sealed class Autorotation : Component
{
    /// <summary>In each fixed step; else in each frame.</summary>
    [Bound] public bool isFixed = true;
    [Bound] public bool worldSpace;

    /// <summary>Degrees a step.</summary>
    [Bound] public Vector3 eulerAnglesVelocity;

    protected override void OnEnable() => Run(FixedSteps());

    protected override void OnDisable() => StopRoutines();

    protected override void Update()
    {
        if (!isFixed) Turn();
    }

    private IEnumerator FixedSteps()
    {
        while (true)
        {
            yield return Wait.FixedStep;
            if (isFixed) Turn();
        }
    }

    private void Turn()
    {
        if (eulerAnglesVelocity == Vector3.Zero) return;
        Quaternion step = Maths.Euler(eulerAnglesVelocity);
        if (worldSpace) Node.Rotation = Quaternion.Normalize(step * Node.Rotation);
        else Node.LocalRotation = Quaternion.Normalize(Node.LocalRotation * step);
    }
}
