namespace Tidewarden.Client;

/// <summary>The shade with which a guide leaves only the sector under the pointer bright.</summary>
public sealed class WheelSectorMask : Component
{
    /// <summary>Shades that sector too.</summary>
    [Bound] private Node _mask = null!;

    public void ActiveSelf(bool active) => Node.SetActive(active);

    public void ShowMask()
    {
        ActiveSelf(true);
        _mask.SetActive(false);
    }

    public void HideMask()
    {
        ActiveSelf(false);
        _mask.SetActive(false);
    }

    protected override void Awake() => ActiveSelf(false);
}
