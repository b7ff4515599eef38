using System.Globalization;
using SkiaSharp;

namespace Tidewarden.Content;

/// <summary>
/// Cuts a picture into interlocking pieces, named "1", "2" and so on, row by row. Each lies in the middle of a square with room for its
/// tabs, so that pieces which stand a cell apart join without a seam.
/// </summary>
internal static class Jigsaw
{
    /// <summary>The room around a cell, in cells.</summary>
    private const float Margin = 0.26f;

    /// <summary>Pieces overlap by so many pixels: two smooth edges that only met would let the ground shine through.</summary>
    private const float Overlap = 2;

    /// <summary>An edge with its tab, along x from 0 to 1. Three points a curve; the tab stands to the side of smaller y.</summary>
    private static readonly SKPoint[] Edge =
    [
        new(0, 0), new(0.2f, 0.02f), new(0.41f, 0.09f), new(0.42f, 0.02f), new(0.43f, -0.04f), new(0.33f, -0.06f), new(0.33f, -0.13f),
        new(0.33f, -0.24f), new(0.67f, -0.24f), new(0.67f, -0.13f), new(0.67f, -0.06f), new(0.57f, -0.04f), new(0.58f, 0.02f),
        new(0.59f, 0.09f), new(0.8f, 0.02f), new(1, 0),
    ];

    /// <param name="name">Of the whole picture; the pieces get its folder.</param>
    /// <param name="side">How many pieces stand in a row, and in a column.</param>
    /// <param name="points">The picture's width as sprites show it.</param>
    public static void Cut(AssetSet assets, string name, byte[] picture, int side, float points)
    {
        using SKImage whole = SKImage.FromEncodedData(picture);
        float cell = whole.Width / (float)side;
        int size = (int)MathF.Ceiling(cell * (1 + 2 * Margin));
        var shape = new PictureShape(size, size) { PixelsPerPoint = whole.Width / points };
        string folder = name[..(name.LastIndexOf('/') + 1)];
        for (int row = 0; row < side; row++)
        {
            for (int column = 0; column < side; column++)
            {
                using SKPath outline = Outline(row, column, side);
                float left = (size - cell) / 2 - column * cell, top = (size - cell) / 2 - row * cell;
                outline.Transform(SKMatrix.CreateScaleTranslation(cell, cell, left, top));
                byte[] piece = Raster.Png(size, size, canvas =>
                {
                    using var solid = new SKPaint { IsAntialias = true, Style = SKPaintStyle.StrokeAndFill, StrokeWidth = Overlap };
                    using var within = new SKPaint { BlendMode = SKBlendMode.SrcIn };
                    canvas.DrawPath(outline, solid);
                    canvas.SaveLayer(within);
                    canvas.DrawImage(whole, left, top, SKSamplingOptions.Default);
                    canvas.Restore();
                });
                assets.AddPicture(folder + (row * side + column + 1).ToString(CultureInfo.InvariantCulture), piece, shape);
            }
        }
    }

    /// <summary>In cells, from the picture's upper left corner.</summary>
    private static SKPath Outline(int row, int column, int side)
    {
        using var path = new SKPathBuilder();
        path.MoveTo(column, row);
        AddEdge(new(column, row), new(column + 1, row), row > 0, row + column, isReversed: false);
        AddEdge(new(column + 1, row), new(column + 1, row + 1), column + 1 < side, row + column + 1, isReversed: false);
        AddEdge(new(column, row + 1), new(column + 1, row + 1), row + 1 < side, row + 1 + column, isReversed: true);
        AddEdge(new(column, row), new(column, row + 1), column > 0, row + column, isReversed: true);
        path.Close();
        return path.Detach();

        // Both neighbours ask for the same edge, from its upper or left end; one of them goes along it backwards.
        void AddEdge(SKPoint from, SKPoint to, bool hasTab, int turn, bool isReversed)
        {
            if (!hasTab)
            {
                path.LineTo(isReversed ? from : to);
                return;
            }

            SKPoint along = to - from;
            float tab = turn % 2 == 0 ? 1 : -1;
            SKPoint[] points = Array.ConvertAll(Edge, point =>
                new SKPoint(from.X + along.X * point.X - along.Y * point.Y * tab, from.Y + along.Y * point.X + along.X * point.Y * tab));
            if (isReversed) Array.Reverse(points);
            for (int i = 1; i < points.Length; i += 3) path.CubicTo(points[i], points[i + 1], points[i + 2]);
        }
    }
}
