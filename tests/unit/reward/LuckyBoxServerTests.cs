using System.Text.Json.Nodes;
using pb;

namespace Tidewarden.UnitTests;

public sealed class LuckyBoxServerTests : ServerTest
{
    [Fact]
    public void A_box_gives_what_it_shows_within_the_ranges_that_it_promises_on_this_island()
    {
        Control("island 5 0 0 0 0 0");
        ChestBoxInfoRsp info = Describe(1);
        Assert.True(info.Reward.Single(item => item.Type == "money").Num > 50_000);
        Assert.Equal(("", null), (info.ResourceName, info.SpecialReward));

        for (int i = 0; i < 20; i++)
        {
            long before = Amount("money");
            Dictionary<string, long> inside = Open("chestBox-1 1");
            Assert.Equal(before + inside["money"], Amount("money"));
            Assert.All(inside,
                one => Assert.Contains(info.Reward, item => item.Type == one.Key && item.Num <= one.Value && one.Value <= item.MaxNum));
        }
    }

    [Fact]
    public void The_special_prize_runs_out()
    {
        Assert.Equal(0, Describe(3).SpecialReward.WinNum);
        Open("chestBox-3 9000");
        Assert.Equal((100, 100), (Describe(3).SpecialReward.WinNum, Describe(3).SpecialReward.Num));
        Assert.InRange(Open("chestBox-3 500")["diamond"], 500 * 20, 500 * 40);
    }

    [Fact]
    public void An_unknown_box_is_refused() => Assert.Equal((int)ZALT_ERR.EChestRewardIdNotExist, (int)Describe(9).Head.Code);

    private ChestBoxInfoRsp Describe(int id) =>
        Client.Call<ChestBoxInfoRsp>(CMD.ChestRewardInfoReq, new ChestBoxInfoReq { ChestID = id });

    private Dictionary<string, long> Open(string prize) =>
        JsonNode.Parse(Ask($"grant {prize}"))!["reward"]![0]!["innerReward"]!
        .AsArray().GroupBy(entry => (string)entry!["type"]!).ToDictionary(same => same.Key, same => same.Sum(entry => (long)entry!["num"]!));
}
