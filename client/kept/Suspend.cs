namespace Tidewarden.Client;

public enum SuspendType
{
    /// <summary>A weightless body: it stays where it is until something else moves it.</summary>
    PHYSICS,
    UNIFORM,
}

/// <summary>Lets a node float to and fro around the place where it was made.</summary>
public sealed class Suspend : Component
{
    /// <summary>Seconds from one end to the other; 0 or less stands still.</summary>
    [Bound] public float period;

    /// <summary>Half of the way, on each axis.</summary>
    [Bound] public Vector3 range;
    [Bound] public SuspendType suspendType;
    [Bound] public bool worldSpace;

    private float _percentage = 0.5f;
    private bool _reverse;
    private Vector3 _initialPosition;

    protected override void Awake() => _initialPosition = worldSpace ? Node.Position : Node.LocalPosition;

    protected override void OnEnable() => Run(Float());

    protected override void OnDisable() => StopRoutines();

    private IEnumerator Float()
    {
        while (true)
        {
            yield return Wait.FixedStep;
            if (suspendType == SuspendType.UNIFORM && period > 0) Move();
        }
    }

    private void Move()
    {
        _percentage += (_reverse ? -Time.FixedDelta : Time.FixedDelta) / period;
        if (_percentage >= 1)
        {
            _percentage = 2 - _percentage;
            _reverse = true;
        }
        else if (_percentage <= 0)
        {
            _percentage = -_percentage;
            _reverse = false;
        }

        Vector3 position = _initialPosition - range + 2 * range * _percentage;
        if (worldSpace) Node.Position = position;
        else Node.LocalPosition = position;
    }
}
