using System.Text;
using System.Text.Json.Nodes;

namespace Tidewarden.UnitTests;

public sealed class RewardWidgetTests : WindowTest
{
    public RewardWidgetTests() => Global.userData.Parse(JsonNode.Parse("""{"uid":1,"money":3000,"planet":{"star":9}}"""));

    [Theory]
    [InlineData(1_003_000, 100, 10, 103_000, "1,003,000")]
    [InlineData(3_999, 100, 1, 3_999, "3,999")]
    [InlineData(0, 100, 30, 2_900, "0")]
    [InlineData(50, 100, 1, 50, "50")]
    [InlineData(1_234_567, 0, 1, 1_234_567, "1,234,567")]
    public void A_counter_goes_to_its_value_in_steps_of_every_third_frame(long goal, int changeMin, int steps, long first, string text)
    {
        const string Counter = """<template kit="label"><UIResourceBar/></template>""";
        var bar = Template.Parse("Counter", Counter, Archives.Source).Instantiate<UIResourceBar>(Global.Canvas!.Popup.Node);
        bar.SetResource("money", changeMin);
        Assert.Equal(3000, bar.Num);

        Global.userData.Money.Value = goal;
        var values = new List<long>();
        for (int frame = 0; frame <= 3 * steps; frame++)
        {
            if (bar.Num != 3000) values.Add(bar.Num);
            World.Step();
        }

        Assert.Equal(steps, values.Distinct().Count());
        Assert.Equal(first, values[0]);
        Assert.Equal(text, bar.Node.Require<Text>().Value);
        Assert.Equal(3 * (steps - 1), values.Count(value => value != goal));
    }

    [Fact]
    public void Stars_drop_into_the_bar_one_a_second()
    {
        Global.islandData.shield = 2;
        Node bar = Show("Common/MainResourceBar");
        Assert.Equal([true, true, false], bar.Find("Left/Shield")!.Children.Select(slot => slot.Children[0].Require<Image>().Enabled));

        CoroutineProxy.Start(bar.Require<MainResourceBar>().ShowStarFly(new StarFlyForUIParam(new Vector3(320, 500, 0), 3, 2)));
        var shown = new StringBuilder();
        for (int i = 0; i < 4; i++)
        {
            shown.Append(bar.Require<Text>("Left/Star/Num").Value + " ");
            World.StepSeconds(1);
        }
        Assert.Equal("9 10 11 12 ", shown.ToString());
    }

    [Theory]
    [InlineData("money", "", false)]
    [InlineData("money", "2", true)]
    [InlineData("diamond", "1", true)]
    [InlineData("tili", "3", true)]
    [InlineData("tili", "no-such-animation", false)]
    [InlineData("heart", "2", false)]
    public void A_preview_shows_its_picture_unless_the_entry_names_an_animation(string key, string image, bool animated)
    {
        var item = Show("Common/RewardPreviewItem").Require<RewardPreviewItem>();
        item.SetItem(new RewardDetailData("money", 1, 1, 0, "3"));
        World.StepSeconds(1);
        item.SetItem(new RewardDetailData(key, 100, 300, 0, image));
        World.StepSeconds(1);

        Skeleton figure = item.Node.GetBelow<Skeleton>()!;
        Assert.Equal((animated, !animated), (figure.Enabled, item.Node.Require<Image>("Icon").Enabled));
        if (animated) Assert.Equal(image, figure.Current()!.Animation.Name);
        Assert.Equal("100~300", item.Node.Require<Text>("Amount").Value);
    }

    [Fact]
    public void A_row_makes_the_items_that_it_lacks_and_hides_those_left_over()
    {
        Node row = Show("Common/RuleRewardDetail");
        var reward = new RewardData([.. ((string[])["money", "tili", "razur"]).Select(key => new RewardDetailData(key, 1, 1))]);
        row.Require<UIRuleRewardDetail>().SetItem("Rank 1", reward);
        Assert.Equal(0.54f * 0.78f, row.Find("Rewards")!.Children[2].Find("Icon")!.LocalScale.X, 0.001f);

        row.Require<UIRuleRewardDetail>().SetItem("", new RewardData("heart", 2));
        Assert.Equal([true, false, false], row.Find("Rewards")!.Children.Select(item => item.Active));
        Assert.False(row.Find("Text")!.Active);
    }

    [Theory]
    [InlineData(60, 200, 30, false)]
    [InlineData(320, 780, 118, false)]
    [InlineData(590, 820, 206, true)]
    public void A_tip_keeps_clear_of_the_edges_and_hangs_below_a_high_icon(float x, float y, float leftEdge, bool below)
    {
        var icon = new Node("Icon", Global.Canvas!.Popup.Node);
        icon.EnsureRect().Set(Vector2.Zero, Vector2.Zero, new Vector2(0.5f), new Vector2(x, y), new Vector2(80));
        RewardPreviewDetailTips tip = null!;
        Finish(RewardPreviewDetailTips.Create(made => tip = made));
        tip.Show(new RewardPreviewDetailTips.ShowParam(
            icon, new RewardDetailData("chestBox", 1, 1, 1), new RewardData("tili", 5), null, "", IsOn3DScene: false));
        World.StepSeconds(1);

        Node arrow = tip.Node.Find(below ? "Container/TopArrow" : "Container/BottomArrow")!;
        Assert.True(arrow.ActiveInTree);
        Assert.Equal(x, arrow.ScreenCenter.X, 1f);
        Assert.Equal(leftEdge, tip.Node.ScreenCenter.X - tip.Rect.Width / 2, 1f);
        Assert.Equal(below ? -40 - tip.Rect.Height / 2 : 40 + tip.Rect.Height / 2, tip.Node.ScreenCenter.Y - y, 1f);
    }
}
