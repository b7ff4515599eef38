namespace Tidewarden.Content;

/// <summary>The shape of an island's land: its shore, its heights and its paths. Places on the map are (x, z).</summary>
internal sealed class Terrain
{
    public const float BeachWidth = 1.72f, LandmarkRadius = 1.7f;

    private const float Cell = 0.46f;
    private const int HalfCells = 42;

    private readonly IslandPlan _island;
    private readonly List<(Vector2 At, float Radius, float)> _lands, _bays;
    private readonly List<(Vector2 At, float Radius, float Height)> _rises, _pads;
    private readonly List<(Vector2 From, Vector2 To)> _paths;

    public Terrain(IslandPlan island)
    {
        _island = island;
        _lands = island.Marks("land");
        _bays = island.Marks("bay");
        _rises = island.Marks("rise");
        Hub = island.Marks("hub")[0].At;
        (Vector2 landmark, float landmarkHeight, _) = island.Marks("landmark")[0];
        Landmark = new Vector3(landmark.X, landmarkHeight, landmark.Y);

        _pads =
            [(landmark, LandmarkRadius, landmarkHeight), .. island.Sites.Where(s => !s.Afloat).Select(s => (s.OnMap, s.Radius, s.Position.Y))];
        _paths = [.. island.Sites.Select(site => (Hub, DoorOf(site))), .. island.Marks("path").Select(end => (Hub, end.At))];
        Ground = Facets();
        Heights = GroundShadows.FromAbove().Draw(Ground);
    }

    /// <summary>Where the paths meet.</summary>
    public Vector2 Hub { get; }

    public Vector3 Landmark { get; }

    /// <summary>Uneven triangles in the theme's colours, unlit, their normals upwards.</summary>
    public Shape Ground { get; }

    /// <summary>The ground on the pixels of the island's map.</summary>
    public Rasteriser Heights { get; }

    /// <summary>The distance to the shore; below 0 on land.</summary>
    public float ToShore(Vector2 point)
    {
        float distance = 99;
        foreach ((Vector2 at, float radius, _) in _lands)
            distance = Blend(distance, Vector2.Distance(point, at) - radius);
        foreach ((Vector2 at, float radius, _) in _bays)
            distance = -Blend(-distance, Vector2.Distance(point, at) - radius);
        distance += (Noise.Soft(point * 0.3f, _island.Id) - 0.5f) * 0.9f;
        foreach ((Vector2 at, float radius, _) in _pads)
            distance = Blend(distance, Vector2.Distance(point, at) - radius - 1.15f);
        return distance;
    }

    public float ToPath(Vector2 point)
    {
        float nearest = 99;
        foreach ((Vector2 from, Vector2 to) in _paths)
        {
            float along = Math.Clamp(Vector2.Dot(point - from, to - from) / Vector2.DistanceSquared(from, to), 0, 1);
            nearest = Math.Min(nearest, Vector2.Distance(point, Vector2.Lerp(from, to, along)));
        }

        return nearest;
    }

    /// <summary>A beach, a low step up to the grass, the layout's rises with their cliffs, and flat pads for what is built.</summary>
    public Vector3 At(Vector2 point)
    {
        float inland = -ToShore(point);
        if (inland < 0) return new Vector3(point.X, Math.Max(-3, inland * 0.8f - 0.02f), point.Y);

        float height = (Noise.Step(0, 1.5f, inland) + Noise.Step(1.55f, 2.15f, inland)) * 0.42f;
        float ragged = Noise.Soft(point * 0.6f, _island.Id + 1);
        foreach ((Vector2 at, float radius, float top) in _rises)
        {
            float within = Noise.Step(radius + 0.4f, radius - 0.4f, Vector2.Distance(point, at) + ragged - 0.5f);
            height = float.Lerp(height, top + ragged * 0.2f, within * Noise.Step(0.7f, 1.6f, inland));
        }

        foreach ((Vector2 at, float radius, float top) in _pads)
            height = float.Lerp(height, top, Noise.Step(radius + 0.75f, radius + 0.05f, Vector2.Distance(point, at)));
        return new Vector3(point.X, height, point.Y);
    }

    /// <summary>The lesser of two distances, with the crease between them rounded off.</summary>
    private static float Blend(float a, float b)
    {
        const float Reach = 1.4f;
        float overlap = Math.Max(0, 1 - Math.Abs(a - b) / Reach);
        return Math.Min(a, b) - overlap * overlap * Reach / 4;
    }

    private static Vector2 DoorOf(Site site)
    {
        Vector3 door = Vector3.Transform(new Vector3(0, 0, site.Afloat ? 0 : -1.3f), site.Place);
        return new Vector2(door.X, door.Z);
    }

    private Shape Facets()
    {
        var points = new Vector3[HalfCells * 2 + 1, HalfCells * 2 + 1];
        for (int i = 0; i <= HalfCells * 2; i++)
            for (int j = 0; j <= HalfCells * 2; j++)
                points[i, j] = At((new Vector2(i - HalfCells, j - HalfCells) + new Vector2(Noise.At(i, j, 1), Noise.At(i, j, 2)) / 2) * Cell);

        var pen = new Pen(new Shape());
        Variables palette = _island.Palette();
        void Facet(Vector3 a, Vector3 b, Vector3 c)
        {
            if (Math.Max(a.Y, Math.Max(b.Y, c.Y)) < -0.12f) return;
            pen.Polygon(ColorOf((a + b + c) / 3, Vector3.Normalize(Vector3.Cross(b - a, c - a)).Y, palette), a, b, c);
        }

        for (int i = 0; i < HalfCells * 2; i++)
        {
            for (int j = 0; j < HalfCells * 2; j++)
            {
                Vector3[] around = [points[i, j], points[i, j + 1], points[i + 1, j + 1], points[i + 1, j]];
                int first = (i + j) % 2;
                Facet(around[first], around[first + 1], around[first + 2]);
                Facet(around[first], around[first + 2], around[(first + 3) % 4]);
            }
        }

        return pen.Shape;
    }

    private Vector3 ColorOf(Vector3 middle, float flatness, Variables palette)
    {
        var point = new Vector2(middle.X, middle.Z);
        float chance = Noise.At(middle, 3), toPath = ToPath(point);
        Vector3 Mix(string a, string b, float t) => Vector3.Lerp(palette[a], palette[b], t);

        if (middle.Y < 0.04f) return palette["sandWet"];
        if (flatness < 0.7f && middle.Y > 0.75f && toPath > 0.5f) return Mix("cliff", "cliffDark", chance * 0.8f);
        if (-ToShore(point) < BeachWidth && middle.Y < 0.7f) return Mix("sand", "sandDark", chance * 0.7f);
        bool plot = _island.Sites.Any(site => Vector2.Distance(point, site.OnMap) < site.Radius * 0.62f);
        if (toPath < 0.42f || plot) return Mix("path", "pathDark", chance);

        Vector3 grass = Mix("grass", "grassLight", Noise.Soft(point * 0.7f, 5) * 0.75f + chance * 0.25f);
        if (middle.Y > 1.6f) grass = Vector3.Lerp(grass, palette["grassHigh"], 0.35f);
        return toPath < 0.6f ? Vector3.Lerp(grass, palette["path"], 0.4f) : grass;
    }
}
