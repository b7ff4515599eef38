namespace Tidewarden.Client;

/// <summary>What a window tells the back key when it opens and closes.</summary>
public sealed class BackInfo
{
    public string name = "";

    /// <summary>The whole stack of the back key is to be emptied.</summary>
    public bool isCleanList;
    public Action? open;
    public Action? close;
}
