namespace Tidewarden.Content;

/// <summary>Cones, turned profiles and balls.</summary>
internal static class RoundSolids
{
    private static readonly Vector3[] Icosahedron = IcosahedronCorners();

    /// <summary>Turns a profile of (radius, height) about the vertical. One flat side looks to the front, for a door.</summary>
    /// <param name="stripes">The colour of every second side.</param>
    /// <param name="bands">The colour of every second piece of the profile.</param>
    public static void Lathe(Pen pen, Vector3[] profile, int sides, bool smooth, Vector3 color, Vector3 stripes, Vector3 bands)
    {
        Vector3 NormalAt(int index)
        {
            Vector3 along = profile[Math.Min(index + 1, profile.Length - 1)] - profile[Math.Max(index - 1, 0)];
            return new Vector3(along.Y, -along.X, 0);
        }

        for (int piece = 0; piece + 1 < profile.Length; piece++)
        {
            for (int side = 0; side < sides; side++)
            {
                Vector3 paint = side % 2 == 1 ? stripes : color;
                if (piece % 2 == 1) paint += bands - color;
                (Vector3 Position, Vector3, Vector3) Point(int up, int around) =>
                    (Around(profile[piece + up], side + around, sides), Around(NormalAt(piece + up), side + around, sides), paint);

                if (smooth) pen.Curved(Point(0, 0), Point(0, 1), Point(1, 1), Point(1, 0));
                else pen.Polygon(paint, Point(0, 0).Position, Point(0, 1).Position, Point(1, 1).Position, Point(1, 0).Position);
            }
        }
    }

    /// <summary>Closes a turned profile at one of its points.</summary>
    public static void Lid(Pen pen, Vector3 rim, int sides, Vector3 color)
    {
        for (int side = 0; side < sides; side++)
            pen.Polygon(color, rim * Vector3.UnitY, Around(rim, side, sides), Around(rim, side + 1, sides));
    }

    /// <summary>A ball of 20 x 4^detail facets around the origin, its colour running to <paramref name="top"/> upwards.</summary>
    /// <param name="rough">How deep its dents are, as a part of its radius.</param>
    public static void Ball(Pen pen, Vector3 radii, int detail, bool smooth, Vector3 color, Vector3 top, float rough, int seed)
    {
        for (int i = 0; i < Icosahedron.Length; i += 3)
            Facet(Icosahedron[i], Icosahedron[i + 1], Icosahedron[i + 2], detail);

        Vector3 Place(Vector3 direction) => direction * radii * (1 - rough * Noise.At(direction, seed));
        Vector3 Paint(Vector3 direction) => Vector3.Lerp(color, top, Math.Clamp(direction.Y * 0.9f + 0.35f, 0, 1));
        (Vector3, Vector3, Vector3) Point(Vector3 direction) => (Place(direction), direction / radii, Paint(direction));

        void Facet(Vector3 a, Vector3 b, Vector3 c, int splits)
        {
            if (splits > 0)
            {
                Vector3 ab = Vector3.Normalize(a + b), bc = Vector3.Normalize(b + c), ca = Vector3.Normalize(c + a);
                Facet(a, ab, ca, splits - 1);
                Facet(b, bc, ab, splits - 1);
                Facet(c, ca, bc, splits - 1);
                Facet(ab, bc, ca, splits - 1);
            }
            else if (smooth) pen.Curved(Point(a), Point(b), Point(c));
            else pen.Polygon(Paint(Vector3.Normalize(a + b + c)), Place(a), Place(b), Place(c));
        }
    }

    private static Vector3 Around(Vector3 point, int side, int sides)
    {
        (float sin, float cos) = float.SinCosPi((side % sides - 0.5f) * 2 / sides);
        return new Vector3(point.X * sin, point.Y, -point.X * cos);
    }

    /// <summary>Two rings of five points between two poles.</summary>
    private static Vector3[] IcosahedronCorners()
    {
        static Vector3 Ring(int i) => Vector3.Normalize(Around(new Vector3(2, i % 2 == 0 ? 1 : -1, 0), i, 10));
        return
        [
            .. Enumerable.Range(0, 10).SelectMany(i => new[]
            {
                Ring(i), Ring(i + 1), Ring(i + 2), Ring(i), Ring(i + 2), i % 2 == 0 ? Vector3.UnitY : -Vector3.UnitY,
            }),
        ];
    }
}
