namespace Tidewarden.Content;

/// <summary>Where the game looks at an island from. What none of these views sees is left out of its meshes.</summary>
internal static class IslandViews
{
    private const float Above = 39, Distance = 50, FieldOfView = 43.5f, HalfScreen = 569, Raised = 126;

    /// <summary>The build page's, and the one that highlights are worked out for.</summary>
    public static readonly Vector3 Usual = Turns.ToViewer(Above);

    public static readonly Vector3 Card = Turns.ToViewer(23);

    public static readonly Vector3[] All =
    [
        Usual, Turns.ToViewer(6), Turns.ToViewer(23, 25), Turns.ToViewer(Above, 45), Turns.ToViewer(Above, -45), Turns.ToViewer(10, 30),
        Turns.ToViewer(10, -35), Turns.ToViewer(65),
    ];

    /// <summary>Where the build page's camera shows a point, in points from the middle of the screen.</summary>
    public static Vector3 OnScreen(Vector3 point)
    {
        Vector3 seen = Vector3.Transform(point - Usual * Distance, Rasteriser.ViewFrom(Usual));
        float scale = HalfScreen / (seen.Z * float.TanPi(FieldOfView / 360));
        return new Vector3(seen.X * scale, seen.Y * scale + Raised, 0);
    }
}
