using Tidewarden.Content;

namespace Tidewarden.UnitTests;

public sealed class BakingTests
{
    private static readonly Vector3 Viewer = Turns.ToViewer(60);

    [Fact]
    public void A_tower_shades_the_floor_to_its_right_and_behind_it()
    {
        Shape lit = Baked("face .5 -4,0,-4 4,0,-4 4,0,4 -4,0,4\n  box .5 1.5 3 1.5");

        float Brightness(float x, float z) =>
            lit.Corners.Where(corner => corner.Position.Y == 0)
                .MinBy(corner => Vector3.Distance(corner.Position, new Vector3(x, 0, z))).Color.X;
        Assert.True(Brightness(1.6f, 1.7f) < Brightness(-1.6f, -1.7f) * 0.7f);
        Assert.Equal(Brightness(-1.6f, -1.7f), Brightness(1.7f, -1.7f), 0.03f);
    }

    [Fact]
    public void What_nobody_sees_is_left_out()
    {
        Shape lit = Baked("box #FF0000 2 2 2 bevel=0\n  ball #00FF00 .5 at=0,1,0");

        Assert.DoesNotContain(lit.Corners, corner => corner.Color.Y > corner.Color.X);
        Assert.Contains(lit.Corners, corner => corner.Position.Y == 2);
    }

    [Fact]
    public void Slivers_along_one_line_do_not_halve_each_other_for_ever()
    {
        Shape lit = Baked("face .5 0,0,0 4,0,.001 12,0,0\n  face .5 2,0,0 6,0,.001 7,0,0");

        Assert.InRange(lit.Triangles, 4, 200);
    }

    [Fact]
    public void A_picture_shows_the_nearer_of_two_things_the_right_way_up()
    {
        Shape shape = RecipeTests.Model("mesh A/a\n  face #FF0000 0,0,0 1,0,0 1,1,0 0,1,0\n  face #0000FF -1,-1,1 1,-1,1 1,1,1 -1,1,1");

        Pixels picture = Pixels.Decode(new ModelPicture(20, Turns.ToViewer(0)).Png(shape))!;

        Assert.Equal([255, 0, 0, 255], picture.Row(5).Slice(15 * 4, 4).ToArray());
        Assert.Equal([0, 0, 255, 255], picture.Row(15).Slice(15 * 4, 4).ToArray());
        Assert.Equal([0, 0, 255, 255], picture.Row(5).Slice(5 * 4, 4).ToArray());
    }

    private static Shape Baked(string body)
    {
        Shape shape = RecipeTests.Model("mesh A/a\n  " + body);
        return new LightBaker(shape, [Viewer]).Bake().Apply(shape, Viewer);
    }
}
