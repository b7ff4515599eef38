namespace Tidewarden.UnitTests;

public sealed class NotchCounterTests : WorldTest
{
    [Theory]
    [InlineData("cocoa", new[] { 6554 / 65536f, -6554 / 65536f, 1, 78644 / 65536f }, new[] { 90f, -90, 90, 180 })] // a wheel, from slow to quick
    [InlineData("cocoa", new[] { 0.1f, 0.5f, 2, -0.5f }, new[] { 1f, 5, 20, -5 })] // fingers on a trackpad
    [InlineData("cocoa", new[] { 0.5f }, new[] { 5f })]
    [InlineData("wayland", new[] { 1, -2, 15 / 120f, 63 / 120f }, new[] { 90, -180, 11.25f, 47.25f })] // a wheel, also of the finest sort
    [InlineData("wayland", new[] { 947 / 2560f, 0.5f, -1 }, new[] { 3.7f, 5, -10 })]
    [InlineData("x11", new[] { 1, 0.3f }, new[] { 90f, 27 })]
    public void A_list_goes_as_far_as_fingers_do_and_a_good_way_for_each_notch_of_a_wheel(string videoDriver, float[] ways, float[] points)
    {
        var counter = new NotchCounter();
        Assert.Equal(points, ways.Select(way => MathF.Round(counter.Count(way, videoDriver) * ScrollView.WheelStep, 2)));
    }

    [Fact]
    public void A_wheel_counts_again_soon_after_a_trackpad()
    {
        var counter = new NotchCounter();
        counter.Count(0.1f, "cocoa");
        World.StepSeconds(0.4);
        Assert.Equal(1, counter.Count(1, "cocoa"));
    }
}
