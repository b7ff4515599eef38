using System.Runtime.InteropServices;

namespace Tidewarden.Content;

/// <summary>A point of a triangle, given as the way towards its second and third corner, and the sun and sky that reach it.</summary>
internal readonly record struct LightSample(Vector2 Within, Vector2 Light);

/// <summary>A triangle of a shape or a piece of one.</summary>
/// <param name="Side">1 if it is seen from where its normal points, else -1.</param>
internal readonly record struct LitPiece(int Triangle, int Side, LightSample A, LightSample B, LightSample C);

/// <summary>
/// The shadows of a shape and which of its triangles can be seen. It knows no colours, so one bake serves a building in every
/// theme and on every site.
/// </summary>
internal sealed class BakedLight(int triangles, List<LitPiece> pieces)
{
    private const float DarkestCorner = 0.62f;

    public static BakedLight Read(byte[] bytes) =>
        new(BitConverter.ToInt32(bytes), [.. MemoryMarshal.Cast<byte, LitPiece>(bytes.AsSpan(sizeof(int)))]);

    public byte[] Write() => [.. BitConverter.GetBytes(triangles), .. MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(pieces))];

    /// <summary>A copy of the shape that carries its light in its colours, without what nobody sees.</summary>
    public Shape Apply(Shape shape, Vector3 toViewer)
    {
        if (shape.Triangles != triangles)
            throw new InvalidDataException("a theme may change the colours of a building, not its shape");
        var corners = new List<Corner>(pieces.Count * 3);
        foreach (LitPiece piece in pieces)
        {
            int first = piece.Triangle * 3;
            foreach ((Vector2 within, Vector2 light) in (ReadOnlySpan<LightSample>)[piece.A, piece.B, piece.C])
            {
                Corner corner = Corner.Within(shape.Corners[first], shape.Corners[first + 1], shape.Corners[first + 2], within);
                float sky = float.Lerp(DarkestCorner, 1, light.Y);
                Vector3 lit = Daylight.Shade(corner.Color, corner.Normal * piece.Side, toViewer, corner.Gloss, light.X, sky);
                corners.Add(corner with { Color = Vector3.Lerp(lit, corner.Color, corner.Glow) });
            }
        }

        return new Shape { Corners = corners, Rotors = shape.Rotors };
    }
}
