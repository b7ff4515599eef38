namespace Tidewarden.Client;

/// <summary>A path through nodes that bear a <see cref="BezierPoint"/>. Lengths and places are those of the world.</summary>
public sealed class BezierCurve : Component
{
    private const int ShareSteps = 10;

    /// <summary>In how many steps a segment is measured for <see cref="length"/>.</summary>
    [Bound] public int resolution = 30;

    [Bound] public BezierPoint[] points = [];

    /// <summary>The length is to be measured anew.</summary>
    public bool dirty = true;

    /// <summary>The last point joins the first.</summary>
    [Bound] private bool _close = false;

    private float _length;

    public float length
    {
        get
        {
            if (!dirty) return _length;
            _length = 0;
            dirty = false;
            for (int i = 0; i < SegmentCount; i++) _length += ApproximateLength(i, resolution);
            return _length;
        }
    }

    private int SegmentCount => _close ? points.Length : points.Length - 1;

    /// <param name="t">The share of the whole path.</param>
    public Vector3 GetPointAt(float t)
    {
        if (t <= 0) return points[0].position;
        float passed = 0;
        for (int i = 0; i < SegmentCount && t < 1; i++)
        {
            float share = ApproximateLength(i, ShareSteps) / length;
            bool isClosing = i == points.Length - 1;
            if (passed + share > t || (isClosing && share > 0)) return PointOf(i, (t - passed) / share);
            passed += share;
        }

        // The shares are measured more coarsely than the length, so they may not add up to the whole.
        return points[^1].position;
    }

    protected override void Awake()
    {
        foreach (BezierPoint point in points) point.Curve = this;
    }

    private Vector3 PointOf(int segment, float t)
    {
        BezierPoint from = points[segment], to = points[(segment + 1) % points.Length];
        return (from.HasHandle2, to.HasHandle1) switch
        {
            (true, true) => Bezier.GetPoint(from.position, from.globalHandle2, to.globalHandle1, to.position, t),
            (true, false) => Bezier.GetPoint(from.position, from.globalHandle2, to.position, t),
            (false, true) => Bezier.GetPoint(from.position, to.globalHandle1, to.position, t),
            _ => Vector3.Lerp(from.position, to.position, t),
        };
    }

    private float ApproximateLength(int segment, int steps)
    {
        float sum = 0;
        Vector3 last = points[segment].position;
        for (int i = 1; i <= steps; i++)
        {
            Vector3 next = PointOf(segment, (float)i / steps);
            sum += Vector3.Distance(last, next);
            last = next;
        }
        return sum;
    }
}
