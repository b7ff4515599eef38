using System.Text.Json.Nodes;

namespace Tidewarden.UnitTests;

public sealed class ChampionshipRecordTests : WorldTest
{
    /// <summary>
    /// Players enter on the islands 4 to 9, but not in the last minute. Those who have entered see the result for 100 seconds, and past
    /// island 9 without a limit.
    /// </summary>
    [Theory]
    [InlineData(false, 4, 60, true)]
    [InlineData(false, 9, 59, false)]
    [InlineData(false, 3, 1000, false)]
    [InlineData(false, 10, 1000, false)]
    [InlineData(true, 4, 1, true)]
    [InlineData(true, 4, -99, true)]
    [InlineData(true, 4, -100, false)]
    [InlineData(true, 3, 1000, false)]
    [InlineData(true, 10, -100, true)]
    public void The_championship_shows_to_whom_it_concerns(bool hasEntered, int island, int secondsLeft, bool isShown)
    {
        new Node("Managers").Add<IslandChampionshipMgr>().Data.ParseBaseData(new JsonObject
        {
            ["status"] = hasEntered ? 1 : 0, ["cfg"] = new JsonObject { ["remainNotAllow"] = 60, ["maxRewardTime"] = 100 },
        });
        Global.islandData.islandId = island;
        var record = new ActDataIslanChampion(new JsonObject
        {
            ["id"] = "starComp", ["endTime"] = secondsLeft, ["unlockMinPlanet"] = 4, ["unlockMaxPlanet"] = 9,
        });
        Assert.Equal(isShown, record.IsShowAble());
    }
}
