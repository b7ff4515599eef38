namespace Tidewarden.Engine;

/// <summary>Children in cells of one size, row by row; with <see cref="Rows"/> set, column by column.</summary>
public sealed class GridLayout : LayoutGroup
{
    [Bound] public Vector2 CellSize { get; set => Set(ref field, value); } = new(100, 100);
    [Bound] public Vector2 Spacing { get; set => Set(ref field, value); }

    /// <summary>0: as many as fit.</summary>
    [Bound] public int Columns { get; set => Set(ref field, value); }

    /// <summary>For a grid that grows sideways; 0 otherwise.</summary>
    [Bound] public int Rows { get; set => Set(ref field, value); }

    /// <summary>A last row that is not full is aligned by itself, not under the first cells of the row above.</summary>
    [Bound] public bool AlignLastRow { get; set => Set(ref field, value); }

    public override LayoutSize Measure(Axis axis)
    {
        int count = FindMembers().Count;
        (int columns, int rows) = Shape(count);
        bool free = axis == Axis.Horizontal && Columns <= 0 && Rows <= 0;
        if (free) columns = (int)MathF.Ceiling(MathF.Sqrt(count));
        float preferred = Length(axis, axis == Axis.Horizontal ? columns : rows) + Margins(axis);
        return new LayoutSize(free ? Length(axis, Math.Min(1, count)) + Margins(axis) : preferred, preferred);
    }

    internal override void Arrange(Axis axis)
    {
        List<Node> members = FindMembers();
        (int columns, int rows) = Shape(members.Count);
        for (int i = 0; i < members.Count; i++)
        {
            (int column, int row) = Rows > 0 ? (i / rows, i % rows) : (i % columns, i / columns);
            int inRow = AlignLastRow && Rows <= 0 ? Math.Min(columns, members.Count - row * columns) : columns;
            (int cell, int cells) = axis == Axis.Horizontal ? (column, inRow) : (row, rows);
            float start = StartOf(axis, Length(axis, cells)) + cell * (CellSize + Spacing)[(int)axis];
            Place(members[i], axis, start, CellSize[(int)axis]);
        }
    }

    private (int Columns, int Rows) Shape(int count)
    {
        if (count == 0) return (0, 0);
        if (Rows > 0) return ((count + Rows - 1) / Rows, Math.Min(Rows, count));
        int fitting = Columns > 0 ? Columns : (int)((Room(Axis.Horizontal) + Spacing.X + 0.01f) / Math.Max(1, CellSize.X + Spacing.X));
        int columns = Math.Clamp(fitting, 1, count);
        return (columns, (count + columns - 1) / columns);
    }

    private float Length(Axis axis, int cells) => cells * CellSize[(int)axis] + Math.Max(0, cells - 1) * Spacing[(int)axis];
}
