namespace Tidewarden.Client;

/// <summary>A developer's view of a curve through six points. In development S shows the pop-up that is being tuned, and B hides it.</summary>
public abstract class BezierPreview : Component
{
    /// <summary>Marks for the six points.</summary>
    [Bound] public Node[] balls = [];
    [Bound] public Popup? popUp;
    [Bound] public Line line = null!;
    [Bound] public int pointCount = 300;

    protected override void Awake() => line.Points = [.. new Vector3[pointCount]];

    protected void Draw(params ReadOnlySpan<Vector3> p)
    {
        for (int k = 0; k < line.Points.Count; k++)
            line.Points[k] = Bezier.GetPoint(p[0], p[1], p[2], p[3], p[4], p[5], (k + 1f) / line.Points.Count);
        for (int i = 0; i < Math.Min(balls.Length, p.Length); i++) balls[i].LocalPosition = p[i];
        if (popUp is null) return;
        if (DeveloperKeys.Pressed(Key.S)) CoroutineProxy.Start(popUp.Show());
        if (DeveloperKeys.Pressed(Key.B)) CoroutineProxy.Start(popUp.Hide());
    }
}

public sealed class DrawBezier : BezierPreview
{
    [Bound] public Vector2 pos0, pos1 = new(0.25f), pos2 = new(0.5f), pos3 = new(0.75f), pos4 = new(1), pos5 = new(1);

    protected override void Update() => Draw(pos0.WithZ(), pos1.WithZ(), pos2.WithZ(), pos3.WithZ(), pos4.WithZ(), pos5.WithZ());
}

public sealed class DrawBezier3D : BezierPreview
{
    [Bound] public Vector3 pos0, pos1 = new(0.25f), pos2 = new(0.5f), pos3 = new(0.75f), pos4 = new(1), pos5 = new(1);

    protected override void Update() => Draw(pos0, pos1, pos2, pos3, pos4, pos5);
}

/// <summary>Gives a line the points for a ball's path.</summary>
public sealed class BallController : Component
{
    private const int PointCount = 100;

    [Bound] public Line line = null!;

    protected override void Start() => line.Points = [.. line.Points.Concat(new Vector3[PointCount]).Take(PointCount)];
}
