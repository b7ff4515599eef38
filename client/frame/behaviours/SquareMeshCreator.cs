namespace Tidewarden.Client;

/// <summary>Gives the renderer on its node a flat grid that faces the camera. In development, S makes it anew.</summary>
public sealed class SquareMeshCreator : Component
{
    /// <summary>Times <see cref="ratio"/>: the way from one vertex to the next.</summary>
    [Bound] public float unitLength = 0.0003f;
    [Bound] public Vector2 ratio = Vector2.One;

    /// <summary>Vertices a side.</summary>
    [Bound] public Vector2 size = new(100);

    private Mesh? _mesh;

    protected override void Start() => Create();

    protected override void Update()
    {
        if (DeveloperKeys.Pressed(Key.S)) Create();
    }

    protected override void OnDestroy() => _mesh?.Dispose();

    private void Create()
    {
        int columns = (int)size.X, rows = (int)size.Y;
        if (columns < 2 || rows < 2 || (long)columns * rows > Mesh.MostVertices)
        {
            Debug.LogError($"[SquareMeshCreator] No grid has {columns} x {rows} vertices.");
            return;
        }

        var cells = new Vector2(columns - 1, rows - 1);
        var vertices = new Vertex[columns * rows];
        List<int> corners = [];
        for (int i = 0; i < vertices.Length; i++)
        {
            var at = new Vector2(i / rows, i % rows);
            Vector2 place = (at - cells / 2) * unitLength * ratio;
            vertices[i] = new Vertex(place.WithZ(), Vector4.One) { Uv = at / cells, Normal = -Vector3.UnitZ };
            if (at.X < cells.X && at.Y < cells.Y) corners.AddRange(i + 1, i + rows, i, i + 1, i + rows + 1, i + rows);
        }

        _mesh?.Dispose();
        _mesh = new Mesh(vertices, [.. corners.Select(corner => (ushort)corner)]);
        Node.Require<MeshRenderer>().Mesh = _mesh;
    }
}
