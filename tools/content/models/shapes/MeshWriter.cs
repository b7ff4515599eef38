namespace Tidewarden.Content;

/// <summary>Turns shapes into the files that the engine draws.</summary>
internal static class MeshWriter
{
    public const string Ending = ".mesh";

    /// <summary>For a shape that carries its light in its colours.</summary>
    public static byte[] Baked(Shape shape) => Write(shape.Corners.Select(c => Plain(c) with { Sway = c.Sway, Glow = c.Glow }));

    /// <summary>For a shape that is lit while it is drawn.</summary>
    public static byte[] Live(Shape shape) =>
        Write(shape.Corners.Select(c => Plain(c) with { Normal = c.Normal, Sway = c.Sway, Glow = c.Glow, Gloss = c.Gloss }));

    /// <summary>Three vertices for each triangle; those that are alike are stored once.</summary>
    public static byte[] Write(IEnumerable<Vertex> corners)
    {
        var numbers = new Dictionary<Vertex, ushort>();
        List<Vertex> vertices = [];
        List<ushort> indices = [];
        foreach (Vertex corner in corners)
        {
            if (!numbers.TryGetValue(corner, out ushort number))
            {
                if (vertices.Count == Mesh.MostVertices)
                    throw new InvalidDataException($"a mesh holds {Mesh.MostVertices} vertices at most");
                numbers[corner] = number = (ushort)vertices.Count;
                vertices.Add(corner);
            }

            indices.Add(number);
        }

        return MeshFile.Write([.. vertices], [.. indices]);
    }

    /// <summary>Rounded, so that corners which nobody could tell apart become one.</summary>
    public static Vertex Plain(Corner corner) => new(
        Vector3.Round(corner.Position * 2048) / 2048,
        new Vector4(Vector3.Round(Vector3.Clamp(corner.Color, Vector3.Zero, Vector3.One) * 127) / 127, 1));
}
