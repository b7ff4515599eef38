namespace Tidewarden.Client;

/// <summary>Tells testers which server is in use.</summary>
public sealed class CGIUtil : Component
{
    protected override void Start() => Debug.LogWithTag(nameof(CGIUtil), Global.CgiBaseUrl);
}
