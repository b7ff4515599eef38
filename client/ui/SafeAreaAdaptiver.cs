namespace Tidewarden.Client;

/// <summary>Keeps a node out of the parts of the screen that cannot be seen. A window has none.</summary>
public sealed class SafeAreaAdaptiver : Component
{
    public static void Initialize() { }
}
