using System.Text.Json.Nodes;

namespace Tidewarden.UnitTests;

/// <summary>What a box of the player's own ladder looks like.</summary>
public sealed class WishTreeBoxTests : ContentTest
{
    [Theory]
    [InlineData(0, "", "next shut shut")]
    [InlineData(35, "2", "opened ready next")]
    [InlineData(35, "", "opened opened next")]
    [InlineData(60, "1 3", "ready opened ready")]
    public void A_box_is_opened_ready_next_or_shut(int wishes, string canGet, string expected)
    {
        var ladder = new WishTreeTargetInfo(JsonNode.Parse("""
            [{"id":3,"count":60,"rewards":[{"type":"tili","num":5}]}, {"id":1,"count":10,"rewards":[{"type":"tili","num":1}]},
             {"id":2,"count":30,"rewards":[{"type":"tili","num":2}]}]
            """)) { WishCount = wishes };
        ladder.ParseCanGetBox(new JsonArray([.. canGet.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(id => (JsonNode?)int.Parse(id))]));
        string[] shown = [.. Enumerable.Range(0, 3).Select(index =>
        {
            Node box = Show("WishTree/OwnBox");
            box.Require<WishTreeTargetItemSelf>().SetItem(ladder, index);
            return box.Find("Box/Hook")!.Active ? "opened"
                : box.Find("Box/quan")!.Active ? "ready"
                : box.Find("Reward")!.Active ? "next"
                : "shut";
        })];
        Assert.Equal(expected, string.Join(' ', shown));
    }
}
