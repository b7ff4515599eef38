namespace Tidewarden.Engine;

/// <summary>Where a bone lies in its parent, or a picture on its bone. The angle is in degrees, counter-clockwise.</summary>
internal record struct Placement2D(Vector2 At, float Angle, Vector2 Scale)
{
    public static readonly Placement2D None = new(Vector2.Zero, 0, Vector2.One);

    public readonly Matrix3x2 Matrix =>
        (Matrix3x2.CreateScale(Scale) * Matrix3x2.CreateRotation(float.DegreesToRadians(Angle))) with { Translation = At };

    /// <summary>With one more option of a line applied: <c>at=x,y</c>, <c>angle=a</c> or <c>scale=s</c>.</summary>
    public readonly Placement2D With(MotionLine line, string option, string value) => option switch
    {
        "at" => this with { At = ToPoint(line, value) },
        "angle" => this with { Angle = line.ToNumber(value) },
        "scale" => this with { Scale = ToScale(line, value) },
        _ => throw line.Error($"there is no option '{option}'"),
    };

    public static Vector2 ToPoint(MotionLine line, string word) =>
        line.ToNumbers(word, out int count) is var numbers && count == 2 ? numbers.AsVector2() : throw line.Error($"'{word}' must be x,y");

    public static Vector2 ToScale(MotionLine line, string word) => word.Contains(',') ? ToPoint(line, word) : new Vector2(line.ToNumber(word));
}
