namespace Tidewarden.UnitTests;

public sealed class BezierTests : EffectTest
{
    [Theory]
    [InlineData(2, 0.5f, 4.5f)]
    [InlineData(2, 0.25f, 3.125f)]
    [InlineData(3, 0.5f, 5.75f)]
    [InlineData(3, 0.25f, 3.90625f)]
    [InlineData(4, 0.5f, 6.5f)]
    [InlineData(5, 0.5f, 6.875f)]
    [InlineData(5, 1.7f, 20)]
    [InlineData(3, -1, 0)]
    public void A_point_is_the_weighted_sum_of_the_control_points(int degree, float t, float expected)
    {
        Vector3[] p = [.. new float[] { 0, 8, 2, 16, -4, 20 }.Select(x => new Vector3(x, -x, 1))];
        Vector3 point = degree switch
        {
            2 => Bezier.GetPoint(p[0], p[1], p[2], t),
            3 => Bezier.GetPoint(p[0], p[1], p[2], p[3], t),
            4 => Bezier.GetPoint(p[0], p[1], p[2], p[3], p[4], t),
            _ => Bezier.GetPoint(p[0], p[1], p[2], p[3], p[4], p[5], t),
        };
        Assert.Equal(new Vector3(expected, -expected, 1), point);
    }

    [Theory]
    [InlineData(false, 0, 0, 0)]
    [InlineData(false, 3 / 14f, 15, 0)]
    [InlineData(false, 5 / 7f, 30, 20)]
    [InlineData(false, 1.2f, 30, 40)]
    [InlineData(true, 0.5f, 30, 30)]
    [InlineData(true, 0.99f, 0.72f, 0.96f)]
    [InlineData(true, 1, 30, 40)]
    public void A_path_is_shared_among_its_segments_by_their_lengths(bool closed, float t, float x, float y)
    {
        BezierCurve curve = Path(closed, ("0 0", ""), ("30 0", ""), ("30 40", ""));
        Assert.Equal(closed ? 120 : 70, curve.length, 0.01);
        Assert.Equal(0, Vector3.Distance(new Vector3(x, y, 0), curve.GetPointAt(t)), 0.01);
    }

    [Theory]
    [InlineData("handle2='0 40 0'", "handle1='0 40 0'", 50, 30)]
    [InlineData("handle2='0 40 0'", "", 25, 20)]
    [InlineData("", "handle1='0 40 0'", 75, 20)]
    [InlineData("handle1='0 40 0'", "handle2='0 40 0'", 50, 0)]
    public void Only_the_handles_that_face_a_segment_bend_it(string first, string second, float x, float y) =>
        Assert.Equal(0, Vector3.Distance(new Vector3(x, y, 0), Path(closed: false, ("0 0", first), ("100 0", second)).GetPointAt(0.5f)), 0.5);

    [Fact]
    public void The_length_follows_a_point_that_has_moved()
    {
        BezierCurve curve = Path(closed: false, ("0 0", ""), ("10 0", ""));
        World.StepSeconds(0.1);
        Assert.Equal(10, curve.length, 0.01);
        curve.points[1].Node.Position = new Vector3(25, 0, 0);
        World.Step();
        Assert.Equal(25, curve.length, 0.01);
    }

    private static BezierCurve Path(bool closed, params (string At, string Handles)[] points)
    {
        string nodes = string.Concat(points.Select((point, i) => $"<node name='{i}' position='{point.At} 0'><BezierPoint {point.Handles}/></node>"));
        string text = $"<template>{nodes}<BezierCurve close='{closed}' points='{string.Join(',', Enumerable.Range(0, points.Length))}'/></template>";
        return Template.Parse("Test/Path", text, Archives.Source).Instantiate<BezierCurve>();
    }
}
