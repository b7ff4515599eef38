namespace Tidewarden.Client;

/// <summary>Beside the clip of a won shield, which calls it when the shield has stopped whirling.</summary>
public sealed class ShieldRotate : Component
{
    public void RotateFinished() => EventCenter.Invoke(EventNames.ShieldGainRotateFinish);
}
