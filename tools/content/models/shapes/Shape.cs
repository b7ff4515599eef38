namespace Tidewarden.Content;

/// <summary>A corner of one triangle. Triangles share none, so that every facet keeps its own colour, and they have two sides.</summary>
/// <param name="Rotor">0, or the number (from 1) of the turning part that it belongs to.</param>
internal record struct Corner(Vector3 Position, Vector3 Normal, Vector3 Color, float Gloss, float Glow, float Sway, int Rotor)
{
    public static Corner Between(in Corner a, in Corner b, float t) => Within(a, b, a, new Vector2(t, 0));

    /// <summary>The point of a triangle that lies so far towards b and so far towards c.</summary>
    public static Corner Within(in Corner a, in Corner b, in Corner c, Vector2 towards)
    {
        float rest = 1 - towards.X - towards.Y;
        return a with
        {
            Position = a.Position * rest + b.Position * towards.X + c.Position * towards.Y,
            Normal = Vector3.Normalize(a.Normal * rest + b.Normal * towards.X + c.Normal * towards.Y),
            Color = a.Color * rest + b.Color * towards.X + c.Color * towards.Y,
            Sway = a.Sway * rest + b.Sway * towards.X + c.Sway * towards.Y,
        };
    }
}

/// <summary>A part that turns for ever, such as the sails of a mill. Its speed is in degrees a second.</summary>
internal readonly record struct Rotor(Vector3 Centre, Vector3 Axis, float Speed);

/// <summary>A model while it is being made: three corners for each triangle.</summary>
internal sealed class Shape
{
    public List<Corner> Corners { get; init; } = [];
    public List<Rotor> Rotors { get; init; } = [];

    public int Triangles => Corners.Count / 3;

    public (Vector3 Low, Vector3 High) Bounds(Matrix4x4 seenThrough)
    {
        Vector3 low = new(float.MaxValue), high = new(float.MinValue);
        foreach (Corner corner in Corners)
        {
            Vector3 point = Vector3.Transform(corner.Position, seenThrough);
            (low, high) = (Vector3.Min(low, point), Vector3.Max(high, point));
        }

        return (low, high);
    }

    /// <summary>A copy that is moved, turned and evenly scaled.</summary>
    public Shape Moved(Matrix4x4 by)
    {
        Vector3 Turned(Vector3 direction) => Vector3.Normalize(Vector3.TransformNormal(direction, by));
        return new Shape
        {
            Corners = Corners.ConvertAll(c => c with { Position = Vector3.Transform(c.Position, by), Normal = Turned(c.Normal) }),
            Rotors = Rotors.ConvertAll(r => r with { Centre = Vector3.Transform(r.Centre, by), Axis = Turned(r.Axis) }),
        };
    }

    /// <summary>What stands still (0), or one turning part around its own centre.</summary>
    public Shape Part(int rotor)
    {
        var part = new Shape { Corners = Corners.FindAll(corner => corner.Rotor == rotor) };
        return rotor == 0 ? part : part.Moved(Matrix4x4.CreateTranslation(-Rotors[rotor - 1].Centre));
    }
}
