namespace Tidewarden.UnitTests;

public sealed class DungeonAimTests
{
    [Theory]
    [InlineData(0, 50)]
    [InlineData(0.848f, 95)]
    [InlineData(0.884f, 100)]
    [InlineData(0.921f, 77)]
    [InlineData(0.9659f, 78)]
    [InlineData(0.966f, 0)]
    public void Damage_rises_with_the_zone_and_is_best_on_the_gold(float zone, int damage) => Assert.Equal(damage, DungeonAim.Damage(zone));

    [Theory]
    [InlineData(0.524, true, false)]
    [InlineData(0.7 + 0.524, true, false)]
    [InlineData(0.3, false, false)]
    [InlineData(0.552, false, true)]
    [InlineData(0.69, false, false)]
    public void The_needle_crosses_the_gold_once_in_each_swing_up_and_the_red_as_it_turns(double held, bool isPerfect, bool isMiss) =>
        Assert.Equal((isPerfect, isMiss), (DungeonAim.IsPerfect(DungeonAim.Zone(held)), DungeonAim.IsMiss(DungeonAim.Zone(held))));

    [Fact]
    public void Times_have_no_days() =>
        Assert.Equal(["01:00:00", "00:05:09", "00:00:00"], ((long[])[90_000, 309, -3]).Select(DungeonSceneManager.TimeText));
}
