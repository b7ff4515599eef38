namespace Tidewarden.Client;

/// <summary>The player who appears in a share picture.</summary>
public sealed class PhotoHeadData
{
    public string headUrl = "";
    public string name = "";
    public string platformId = "";
}
