namespace Tidewarden.Engine;

/// <summary>What lines and trails share: a picture, and a width and tint that change from one end to the other.</summary>
public abstract class Band : Drawing
{
    [Bound] public Sprite? Sprite { get; set; }

    [Bound] public float StartWidth { get; set; } = 10;

    [Bound] public float EndWidth { get; set; } = 10;

    /// <summary>Multiplied into the colour towards the end.</summary>
    [Bound] public Color EndColor { get; set; } = Color.White;

    /// <param name="along">0 at the start, 1 at the end.</param>
    private protected StripPoint PointAt(Vector3 world, float along) =>
        new(world, float.Lerp(StartWidth, EndWidth, along) * PointsToWorld.X.Length(), Color.Lerp(Color.White, EndColor, along));
}
