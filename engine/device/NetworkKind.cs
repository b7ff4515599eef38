namespace Tidewarden.Engine;

public enum NetworkKind
{
    None,
    /// <summary>A carrier's data network.</summary>
    Mobile,
    /// <summary>Cable or Wi-Fi.</summary>
    Local,
}
