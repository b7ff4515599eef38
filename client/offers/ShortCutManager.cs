namespace Tidewarden.Client;

/// <summary>Offers energy or coins when they have run out.</summary>
public static class ShortCutManager
{
    public static void CheckEnergy()
    {
    }
}
