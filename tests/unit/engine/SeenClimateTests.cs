namespace Tidewarden.UnitTests;

public sealed class SeenClimateTests : WorldTest
{
    private readonly SeenClimate _seen = new();

    [Fact]
    public void A_sky_outlasts_its_island_and_passes_gradually_into_the_next_but_a_cut_is_sharp()
    {
        Island(0, sky: 0.9f);
        Node left = Island(200, sky: 0.2f);
        Assert.Equal(0.2f, SkyAt(200));

        left.Destroy();
        World.Step();
        Assert.Equal(0.2f, SkyAt(200));

        Island(200, sky: 0.6f);
        World.Step();
        Assert.InRange(SkyAt(200), 0.21f, 0.3f);
        for (int frame = 0; frame < 45; frame++)
        {
            World.Step();
            SkyAt(200);
        }

        Assert.Equal(0.6f, SkyAt(200), 0.01f);
        Assert.Equal(0.9f, SkyAt(0));
    }

    private static Node Island(float x, float sky)
    {
        var node = new Node("Island") { Position = new Vector3(x, 0, 0) };
        node.Add<Climate>().SkyTop = new Color(sky, 0, 0);
        return node;
    }

    private float SkyAt(float x) => _seen.At(new Vector2(x, 0), LayerMask.All).SkyTop.R;
}
