namespace Tidewarden.Client;

/// <summary>The space of the camera that draws chests, cards and flying icons in front of the whole interface.</summary>
public static class AboveUI
{
    /// <summary>Null outside the main scene.</summary>
    public static Node? Root => Global.AboveUICamera?.Node;

    /// <summary>Keeps the node's local placement.</summary>
    public static void Adopt(Node node)
    {
        if (Root is { } root) node.SetParent(root);
    }
}
