namespace Tidewarden.Engine;

/// <summary>How the next round of a tween begins.</summary>
public enum Loop
{
    /// <summary>Jumps back to the start.</summary>
    Restart,

    /// <summary>There and back: every second round runs backwards.</summary>
    Yoyo,

    /// <summary>Goes as far again from where the last round ended. A sequence restarts instead.</summary>
    Onward,
}
