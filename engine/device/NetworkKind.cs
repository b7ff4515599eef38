namespace Tidewarden.Engine;

public enum NetworkKind
{
    None,
    /// <summary>A carrier's data network.</summary>
    Mobile,
    CableOrWifi,
}
