namespace Tidewarden.Client;

/// <summary>The wheel's body, which wears a skin.</summary>
public sealed class WheelBodyController : Component
{
    /// <summary>A routine: puts on the skin that was loaded; null is the wheel's own.</summary>
    public IEnumerator ChangeWheelSkin(IOperation? load)
    {
        yield break;
    }
}
