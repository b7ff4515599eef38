namespace Tidewarden.Client;

/// <summary>Switches its node off some seconds after it was switched on.</summary>
public sealed class AutoDeactive : Component
{
    /// <summary>Also when something above it is switched off, so that it does not come back with that.</summary>
    [Bound] public bool hideOnDisable;
    [Bound] public float deactiveDelay = 5;

    private double _deactiveTime;

    protected override void OnEnable() => _deactiveTime = Time.ExactNow + deactiveDelay;

    protected override void Update()
    {
        if (Time.ExactNow > _deactiveTime) Node.SetActive(false);
    }

    protected override void OnDisable()
    {
        if (hideOnDisable) Node.SetActive(false);
    }
}
