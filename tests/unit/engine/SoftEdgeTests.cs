namespace Tidewarden.UnitTests;

public sealed class SoftEdgeTests : WorldTest
{
    [Fact]
    public void Only_the_outline_of_a_sliced_picture_fades_and_it_keeps_its_size()
    {
        var mesh = new QuadMesh();
        foreach (Box slice in new Box[] { new(0, 0, 10, 20), new(10, 0, 0, 20), new(10, 0, 30, 20) })
            mesh.Add(slice, default(Box), Color.White);
        QuadCorner[] corners = [.. SoftEdges.WithRim(mesh, new Vector2(2)).Corners];

        Assert.Equal((2 + 6) * 4, corners.Length);
        Assert.All(corners, corner =>
        {
            (float x, float y) = (corner.Position.X, corner.Position.Y);
            Assert.True(corner.Color.A == 0 ? x is -1 or 10 or 41 && y is -1 or 21 : x is 1 or 10 or 39 && y is 1 or 19, $"{corner}");
        });
    }
}
