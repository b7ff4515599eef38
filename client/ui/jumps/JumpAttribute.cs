namespace Tidewarden.Client;

/// <summary>
/// Marks the static method that carries out a jump; it may ask for the <see cref="JumpType"/>. If it returns a routine's steps, input
/// stays off until they have ended.
/// </summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class JumpAttribute(JumpType type) : Attribute
{
    public JumpType Type => type;

    /// <summary>The jump does nothing unless this activity is on show.</summary>
    public string? Activity { get; init; }

    /// <summary>While this function is locked, the jump shows what unlocks it instead.</summary>
    public string? Function { get; init; }

    /// <summary>The destination is a page or the scene: dialogs are closed first.</summary>
    public bool ClosesDialogs { get; init; }
}
