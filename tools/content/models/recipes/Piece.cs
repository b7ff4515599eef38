namespace Tidewarden.Content;

/// <summary>What one "piece" line of a figure has made: a joint, and what moves with it.</summary>
/// <param name="Layer">Pieces are drawn by layer, and within one in the order of the recipe.</param>
internal sealed record Piece(string Name, Piece? Parent, Vector3 Joint, float Layer, ModelLine Line)
{
    /// <summary>What all its looks have in common.</summary>
    public Shape Shape { get; } = new();

    public OrderedDictionary<string, Shape> Looks { get; } = [];

    /// <summary>It is sunk into its parent, which hides and shades it.</summary>
    public bool IsInlaid => Line.Named.ContainsKey("inlaid");

    /// <summary>It throws its shadow on its parent.</summary>
    public bool Shades => Line.Named.ContainsKey("shades");

    /// <summary>Its pictures by name, the one at rest first. None for a bare joint.</summary>
    public IEnumerable<(string Name, Shape Shape)> Pictures => Looks.Count > 0
        ? Looks.Select(look => ($"{Name}-{look.Key}", new Shape { Corners = [.. Shape.Corners, .. look.Value.Corners] }))
        : Shape.Triangles > 0 ? [(Name, Shape)] : [];

    public IEnumerable<Corner> AtRest => Pictures.Take(1).SelectMany(picture => picture.Shape.Corners);
}
