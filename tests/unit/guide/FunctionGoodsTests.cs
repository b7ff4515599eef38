using pb;
using Tidewarden.Server;

namespace Tidewarden.UnitTests;

/// <summary>What belongs to a function that lies ahead is neither sold nor won.</summary>
public sealed class FunctionGoodsTests : ServerTest
{
    [Theory]
    [InlineData(1, "")]
    [InlineData(2, "prop_heart")]
    [InlineData(3, "box_1 prop_heart")]
    [InlineData(7, "box_1 prop_heart prop_cannonball")]
    public void The_shop_has_what_is_of_use_on_the_island(int island, string goods)
    {
        Control($"island {island}");
        var catalogue = PaycenterInfoRsp.Parser.ParseFrom(Client.Send("paycenterInfo/get", Client.Complete(new Wire.Form())));
        Assert.Equal(goods, string.Join(' ',
            catalogue.List.Select(item => item.Pid).Where(pid => pid is "box_1" or "prop_heart" or "prop_cannonball")));
    }

    [Fact]
    public void The_client_reads_every_prize_that_the_server_gives() => Assert.Empty(
        Server.Game.Get<Rewards>().Counted.Concat(Server.Game.All<IPrizeKind>().Select(kind => kind.PrizeKey)).Except(PropertyNames.GetPropertyNames()));

    [Theory]
    [InlineData(9, 0, false)]
    [InlineData(10, 7, true)]
    [InlineData(10, 8, false)]
    public void The_season_pass_pays_coins_in_place_of_stamps_before_the_skins_and_after_the_last(int island, int skins, bool stamps)
    {
        Control($"island {island}", "activity start passMedal", "medals level 3", "set money 0");
        for (int skin = 1; skin <= skins; skin++) Control($"skin {skin}");
        Client.Send("watchGo/pass/reward", Client.Complete(new Wire.Form { ["id"] = 4, ["rType"] = "free" }));
        Assert.Equal((stamps ? 5 : 0, !stamps), (Amount("skinStamp"), Amount("money") > 0));
    }
}

public sealed class EarlyPrizeTests : SignedInTest
{
    [Theory]
    [InlineData(9, 0, PropertyNames.Money)]
    [InlineData(10, 7, PropertyNames.SkinStamp)]
    [InlineData(10, 8, PropertyNames.Money)]
    public void The_wheel_challenge_shows_the_prize_that_it_pays(int island, int skins, string prize)
    {
        SignIn([$"island {island}", "activity start wheelEvent 2d", "wheel-event kind 4",
            .. Enumerable.Range(1, skins).Select(skin => $"skin {skin}")]);
        var data = (ActDataWheelEvent)ActivityCenterMgr.Instance.GetActDataByID(ActivityName.WheelEvent);
        Play.Until(() => WheelEventMgr.Instance.IsDataBack, () => "the challenge is not known");
        data.IncreaseTotalGainedValue(24);
        Server("wheel-event points 24");
        Claim();
        RewardDetailData shown = data.CurrentShowReward;
        long before = long.Parse(Server($"get {prize}"));
        Server("wheel-event points 25");
        Claim();
        Assert.Equal((prize, before + shown.Num), (shown.PropertyKey, long.Parse(Server($"get {prize}"))));
    }

    [Fact]
    public void The_wheel_challenge_promises_no_stamps_once_the_last_skin_is_bought()
    {
        SignIn(["island 10", "unlock all", "activity start wheelEvent 2d", "wheel-event kind 4", "set skinStamp 9999",
            .. Enumerable.Range(1, 7).Select(skin => $"skin {skin}")]);
        var data = (ActDataWheelEvent)ActivityCenterMgr.Instance.GetActDataByID(ActivityName.WheelEvent);
        Play.Until(() => WheelEventMgr.Instance.IsDataBack, () => "the challenge is not known");
        data.IncreaseTotalGainedValue(24);
        string before = data.CurrentShowReward.PropertyKey;

        SkinSystemMgr skins = SkinSystemMgr.Instance;
        Routine purchase = CoroutineProxy.Start(skins.BuySkin(skins.GetSkinData(PropertyNames.WheelSkin, 8), isWear: 1));
        Play.Until(() => purchase.IsDone, () => "the purchase is not answered");
        Assert.Equal((PropertyNames.SkinStamp, PropertyNames.Money), (before, data.CurrentShowReward.PropertyKey));
    }

    private void Claim()
    {
        Routine claim = CoroutineProxy.Start(WheelEventMgr.Instance.RequestLevelReward());
        Play.Until(() => claim.IsDone, () => "the claim is not answered");
    }
}
