namespace Tidewarden.Engine;

/// <summary>The values are the indexes of a vector's x and y.</summary>
public enum Axis
{
    Horizontal,
    Vertical,
}

/// <summary>What something asks for along one axis; a negative value asks nothing.</summary>
/// <param name="Flexible">Its share of the room that is left when all have their preferred size.</param>
public readonly record struct LayoutSize(float Min = -1, float Preferred = -1, float Flexible = -1);

/// <summary>A component with a say in the size of its node. Widths are settled first, so a height may depend on the width.</summary>
public interface ILayoutSize
{
    /// <summary>Of several on one node the highest counts; among equals, the largest wish.</summary>
    int LayoutPriority => 0;

    LayoutSize Measure(Axis axis);
}
