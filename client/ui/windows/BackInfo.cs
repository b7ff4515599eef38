namespace Tidewarden.Client;

/// <summary>What a window, or a mode that the back key leaves, tells the back key when it opens and closes.</summary>
public sealed class BackInfo(string name)
{
    /// <summary>The key of the entry.</summary>
    public string name = name;

    /// <summary>On a close notice: the whole stack of the back key is to be emptied.</summary>
    public bool isCleanList;

    /// <summary>Run when the back key has closed the entry above this one.</summary>
    public Action? open;

    /// <summary>Run by the back key on the front entry.</summary>
    public Action? close;
}
