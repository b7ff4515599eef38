namespace Tidewarden.Client;

/// <summary>
/// Marks a static method without arguments that returns a likely open parameter of a window. The scenario step "open" and the test
/// that opens every window use it; without one they pass null.
/// </summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class WindowSampleAttribute(WinID id) : Attribute
{
    public WinID Id => id;
}
