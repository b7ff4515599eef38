namespace Tidewarden.Play;

/// <summary>
/// Finds nodes as scenarios name them: "UIShop/Buy" is a node "Buy" anywhere below a node "UIShop", so that a scenario survives a
/// rearranged template. "Row[2]" is the third match, in the order of the tree.
/// </summary>
public static class NodeSearch
{
    /// <summary>Only among nodes that are switched on.</summary>
    public static Node? Find(string path) => Matches(path).FirstOrDefault();

    public static IEnumerable<Node> Matches(string path)
    {
        IEnumerable<Node>? found = null;
        foreach (string part in path.Split('/'))
        {
            string[] pieces = part.Split('[', ']');
            IEnumerable<Node> candidates = found?.SelectMany(node => node.Branch().Skip(1)).Distinct() ?? World.ActiveNodes();
            found = candidates.Where(node => node.ActiveInTree && node.Name == pieces[0]);
            if (pieces.Length > 1) found = found.Skip(int.Parse(pieces[1])).Take(1);
        }

        return found!;
    }

    /// <summary>The main screen's other pages, for one, lie beside the screen.</summary>
    public static bool IsOnScreen(Node node) =>
        node.ScreenCenter is { X: > 0, Y: > 0 } place && place.X < Screen.Size.X && place.Y < Screen.Size.Y;

    /// <summary>The active part of a branch, a node a line, with components, places on the screen and texts.</summary>
    public static IEnumerable<string> Describe(Node node, int depth = 0)
    {
        if (!node.Active) return [];
        string components = string.Join(' ', node.Components.Select(component => component.GetType().Name));
        string size = node.Rect is { } rect ? $" {rect.Width:0}x{rect.Height:0}" : "";
        string text = node.Get<Text>() is { } label ? $" \"{label.Value}\"" : "";
        return node.Children.SelectMany(child => Describe(child, depth + 1))
            .Prepend($"{new string(' ', depth * 2)}{node.Name} at {node.ScreenCenter.X:0} {node.ScreenCenter.Y:0}{size} {components}{text}");
    }
}
