namespace Tidewarden.Client;

/// <summary>Cuts its children off at its edges, on a screen that has a notch.</summary>
public sealed class SafeAreaRectMask : Component
{
    protected override void Awake()
    {
        if (SafeAreaAdaptiver.HasDangerArea) Node.GetOrAdd<Mask>();
    }
}
