namespace Tidewarden.Client;

/// <summary>Shows a player's gender.</summary>
public sealed class SexClassify : Component
{
    public enum Sex { male, female }
}
