namespace Tidewarden.Client;

/// <summary>Shades the mesh of its node by the hour on the device's clock at which it starts.</summary>
public sealed class SetTime : Component
{
    public int hour { get; private set; }

    protected override void Start()
    {
        hour = Clock.LocalNow.Hour;
        Node.Require<MeshRenderer>().Material.SetFloat(Material.Percent, (hour + 1) / 24f);
    }
}
