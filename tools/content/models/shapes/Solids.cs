namespace Tidewarden.Content;

/// <summary>Solids with straight edges, and free surfaces.</summary>
internal static class Solids
{
    /// <summary>A finer bevel is never seen, and would cost 44 triangles in place of 12.</summary>
    private const float FinestBevel = 0.025f;

    /// <summary>A box that stands on the origin.</summary>
    public static void Box(Pen pen, Vector3 color, Vector3 size, float bevel)
    {
        Vector3 half = size / 2;
        bevel = Math.Min(bevel, Math.Min(half.X, Math.Min(half.Y, half.Z)) * 0.3f);
        if (bevel < FinestBevel) bevel = 0;

        // Each corner is cut into three points, one on every face that meets there. Without a bevel the cuts have no area.
        Vector3 Point(int axis, int onFace, int a, int b, int c)
        {
            Vector3 signs = default, reach = half - new Vector3(bevel);
            signs[axis] = a;
            signs[(axis + 1) % 3] = b;
            signs[(axis + 2) % 3] = c;
            reach[(axis + onFace) % 3] = half[(axis + onFace) % 3];
            return signs * reach + half * Vector3.UnitY;
        }

        for (int axis = 0; axis < 3; axis++)
        {
            for (int a = -1; a <= 1; a += 2)
            {
                pen.Polygon(color, Point(axis, 0, a, -1, -1), Point(axis, 0, a, -1, 1), Point(axis, 0, a, 1, 1), Point(axis, 0, a, 1, -1));
                if (bevel <= 0) continue;
                for (int b = -1; b <= 1; b += 2)
                {
                    pen.Polygon(color, Point(axis, 0, a, b, -1), Point(axis, 0, a, b, 1), Point(axis, 1, a, b, 1), Point(axis, 1, a, b, -1));
                    if (axis != 0) continue;
                    for (int c = -1; c <= 1; c += 2)
                        pen.Polygon(color, Point(0, 0, a, b, c), Point(0, 1, a, b, c), Point(0, 2, a, b, c));
                }
            }
        }
    }

    public static void Beam(Pen pen, Vector3 color, Vector3 from, Vector3 to, float width, float thickness)
    {
        Vector3 along = Vector3.Normalize(to - from);
        Vector3 across = Vector3.Normalize(Vector3.Cross(along, Math.Abs(along.Y) > 0.95f ? Vector3.UnitZ : Vector3.UnitY));
        Vector3 side = across * width / 2, up = Vector3.Cross(across, along) * thickness / 2;
        ReadOnlySpan<Vector3> rim = [-side - up, side - up, side + up, -side + up];
        pen.Polygon(color, from + rim[0], from + rim[1], from + rim[2], from + rim[3]);
        pen.Polygon(color, to + rim[0], to + rim[1], to + rim[2], to + rim[3]);
        for (int i = 0; i < 4; i++)
            pen.Polygon(color, from + rim[i], from + rim[(i + 1) % 4], to + rim[(i + 1) % 4], to + rim[i]);
    }

    /// <summary>An outline in the xy plane, given a depth. Every point of it must be in sight of its middle.</summary>
    /// <param name="foot">What its colour turns into towards its lowest point.</param>
    /// <param name="peak">How far the front stands out in its middle.</param>
    /// <param name="inset">The size of a flat top on that peak, as a part of the whole.</param>
    public static void Slab(Pen pen, Vector3 color, Vector3 foot, Vector3[] outline, float depth, float peak, float inset)
    {
        float low = outline.Min(point => point.Y), height = outline.Max(point => point.Y) - low;
        void Facet(params ReadOnlySpan<Vector3> points)
        {
            Vector3 normal = Vector3.Cross(points[1] - points[0], points[2] - points[0]);
            var corners = new (Vector3, Vector3, Vector3)[points.Length];
            for (int i = 0; i < corners.Length; i++)
                corners[i] = (points[i], normal, Vector3.Lerp(foot, color, (points[i].Y - low) / height));
            pen.Curved(corners);
        }

        Vector3 middle = outline.Aggregate(Vector3.Add) / outline.Length, back = Vector3.UnitZ * depth / 2;
        Vector3 top = middle - back - Vector3.UnitZ * peak;
        for (int i = 0; i < outline.Length; i++)
        {
            Vector3 p = outline[i], q = outline[(i + 1) % outline.Length];
            Vector3 innerP = top + (p - middle) * inset, innerQ = top + (q - middle) * inset;
            Facet(p - back, q - back, q + back, p + back);
            Facet(p + back, q + back, middle + back);
            Facet(p - back, q - back, innerQ, innerP);
            Facet(innerP, innerQ, top);
        }
    }

    /// <summary>A surface through a grid of points. A flat facet takes the colour of its middle.</summary>
    public static void Sheet(Pen pen, int columns, int rows, bool smooth, Func<float, float, (Vector3 Position, Vector3 Color)> at)
    {
        var grid = new (Vector3 Position, Vector3 Color)[columns + 1, rows + 1];
        for (int i = 0; i <= columns; i++)
            for (int j = 0; j <= rows; j++)
                grid[i, j] = at((float)i / columns, (float)j / rows);

        (Vector3, Vector3, Vector3) Curved(int i, int j)
        {
            // A row or column may shrink to a point; the direction along it is then taken from its neighbour.
            int column = Math.Clamp(i, 1, Math.Max(1, columns - 1)), row = Math.Clamp(j, 1, Math.Max(1, rows - 1));
            Vector3 across = grid[Math.Min(i + 1, columns), row].Position - grid[Math.Max(i - 1, 0), row].Position;
            Vector3 along = grid[column, Math.Min(j + 1, rows)].Position - grid[column, Math.Max(j - 1, 0)].Position;
            return (grid[i, j].Position, Vector3.Cross(across, along), grid[i, j].Color);
        }

        for (int i = 0; i < columns; i++)
        {
            for (int j = 0; j < rows; j++)
            {
                if (smooth) pen.Curved(Curved(i, j), Curved(i + 1, j), Curved(i + 1, j + 1), Curved(i, j + 1));
                else
                {
                    pen.Polygon(at((i + 0.5f) / columns, (j + 0.5f) / rows).Color,
                        grid[i, j].Position, grid[i + 1, j].Position, grid[i + 1, j + 1].Position, grid[i, j + 1].Position);
                }
            }
        }
    }
}
