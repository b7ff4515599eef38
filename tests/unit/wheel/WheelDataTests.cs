using Tidewarden.Play;
using Tidewarden.Server;

namespace Tidewarden.UnitTests;

public sealed class WheelDataTests : WheelTest
{
    private static WheelData Data => Wheel.Data;

    [Theory]
    [InlineData(new[] { 2, 3 }, -1)]
    [InlineData(new[] { 0 }, 0)]
    [InlineData(new[] { 0, 4, 9 }, 4)] // the first and the last are neighbours
    public void A_new_level_replaces_what_differs_and_is_presented_with_a_sector_that_changed_alone(int[] changed, int presented)
    {
        foreach (int index in changed) Data.items[index] = new WheelItem(index + 1, WheelItemType.Money, 1);
        WheelItem kept = Data.items[6];

        Data.SetChangeItem();

        Assert.Equal(changed, Data.ChangedList);
        Assert.Equal(presented, Data.ChangedItemIndex);
        Assert.Same(kept, Data.items[6]);
        Assert.DoesNotContain(Data.items, item => item is { type: WheelItemType.Money, value: 1 });
    }

    [Theory]
    [InlineData(1)]
    [InlineData(41)]
    [InlineData(70)]
    public void The_energy_is_full_when_the_server_says_so(int energy)
    {
        Server($"set tili {energy}");
        Play.Seconds(100);
        Game game = Play.Server.Game;
        long fullAt = game.Transact(() => game.Get<EnergyRecovery>().FullAt(game.Players.Get(Global.userData.uid)));
        Assert.InRange(Data.SecondsToFull - Math.Max(0, fullAt - UserData.ServerTime), -1, 1);
    }

    [Fact]
    public void Among_equal_coin_sectors_the_smallest_is_the_first_and_the_largest_the_last()
    {
        Data.items = [new(1, "money", 5), new(2, "money", 9), new(3, "tili", 1), new(4, "money", 5), new(5, "money", 9)];
        Assert.Equal((1, 5), (Data.GetMinGoldItem().id, Data.GetMaxGoldItem().id));

        Data.items = Global.wheelConfigs.GetWheelItems(999);
        Assert.Equal(int.MaxValue, Data.GetMinGoldItem().value);
        Assert.Equal(int.MinValue, Data.GetMaxGoldItem().value);
        Assert.Equal(-1, Data.GetItemFromId(1).id);
    }

    [Fact]
    public void A_sector_shows_its_amount_at_the_bet_unless_a_seal_stands_in_its_place()
    {
        WheelDynamicTexts sectors = TheWheel.wheelEffect.itemTexts;
        Bet(3);
        WheelSealMgr.Instance.GetCurWheelInfo().replaceAsSealIndex.Add(1);

        EventCenter.Invoke(EventNames.RefreshWheelItemShow);

        Assert.Equal("Seal", sectors.txts[0].Content);
        Assert.Equal("15", sectors.txts[9].Content);
        Assert.Equal("69K", sectors.txts[6].Content);
        Assert.Same(TheWheel.GetItemIconSprite(WheelItemType.Seal, out _), sectors.iconsSetter[0].GetImage().Sprite);
    }

    [Theory]
    [InlineData(40, 5)]
    [InlineData(20, 3)]
    public void The_saved_bet_is_lowered_at_a_login_only_if_the_energy_no_longer_allows_it(int energy, int bet)
    {
        Bet(5);
        Play.LogOut();
        Server($"set tili {energy}");

        Play.SignIn().ExpectNumber("BetBtn", bet, limit: 2);

        Assert.Equal((bet, bet), (BetData.Multiple, BetData.SavedMultiple));
    }

    [Fact]
    public void A_new_cash_king_waits_until_the_camera_is_back_at_the_wheel()
    {
        Rect banner = TheWheel.wheelCanvas.Banner;
        Vector2 rest = banner.AnchoredPosition;
        Data.GuideCashking(System.Text.Json.Nodes.JsonNode.Parse("""{"name":"Bo","money":1234567}"""));
        Play.View("Build").ExpectView("Build");

        EventCenter.Invoke(EventNames.CashKingChange, false);
        Play.Seconds(3);
        Assert.NotEqual("Bo", TheWheel.wheelCanvas.cashKingName.Value);

        Play.View("Wheel").ExpectText("CashKing/Money", "1,234,567");
        Assert.Equal(rest.Y - 145, banner.AnchoredPosition.Y, 15.0);
        Play.ExpectSound("CashKingBarChange", limit: 0.1).Seconds(1);
        Assert.Equal(("Bo", rest), (TheWheel.wheelCanvas.cashKingName.Value, banner.AnchoredPosition));
    }

    [Fact]
    public void The_guides_mask_goes_at_once_also_while_it_fades_in()
    {
        WheelMask mask = TheWheel.Node.Require<WheelMask>("WheelBody/Stage/Mask");
        mask.Show(animation: true);
        Play.Seconds(0.2);

        mask.Hide(animation: false);
        Play.Seconds(0.1);

        Assert.Equal((0, false), (mask.canvasGroup.Alpha, mask.IsRunning));
    }

    [Fact]
    public void The_change_of_the_jackpot_ends_with_its_clip()
    {
        Routine change = CoroutineProxy.Start(TheWheel.PlayCurrentItemChangeEffect());

        Assert.Equal(0.8, SecondsUntil(() => change.IsDone), 0.1);
        Play.ExpectNo("Stage/ItemChange", limit: 0);
    }
}
