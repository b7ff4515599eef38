using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class AmbienceTests : SignedInTest
{
    [Theory]
    [InlineData("00:00", 0)]
    [InlineData("06:00", 0.5f)]
    [InlineData("12:00", 1)]
    [InlineData("21:00", 0.25f)]
    public void The_light_on_the_sea_rises_until_noon_and_falls_after_it(string time, float share) =>
        Assert.Equal(share, GameWaterColor.NoonShare(DateTime.Parse(time)));

    [Fact]
    public void Dolphins_pass_only_while_the_own_island_is_in_view_and_are_used_again()
    {
        SignIn();
        Play.Until(() => Swimming() > 0, () => "no dolphin has come", 11).View("AttackPrepare").Seconds(12);
        Play.Seconds(11).Until(() => Swimming() == 0, () => "dolphins come while nobody looks", 0);

        Play.View("Main").Until(() => Swimming() > 0, () => "they have not come back", 15);

        Assert.Equal(3, NodeSearch.Find("DolphinMgr")!.Children.Count(child => child.Name == "Splash"));
    }

    private static int Swimming() => NodeSearch.Matches("DolphinMgr/Dolphin").Count();
}
