using System.Text;
using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class EntranceTests : MainScreenTest
{
    private const ActivityPosition Left = ActivityPosition.MainTopLeft;

    [Theory]
    [InlineData(Left, "TopLeft", "a b c")]
    [InlineData(ActivityPosition.MainBottomRight, "BottomRight", "c b a")]
    public void A_bar_orders_its_entrances_and_drops_one_whose_time_is_up(ActivityPosition position, string bar, string order)
    {
        SignIn();
        Enter("c", position, ", 'priority':3");
        Enter("a", position, ", 'priority':1");
        Enter("b", position, ", 'priority':2, 'remainTime':4");
        Enter("other", ActivityPosition.Menu);
        Play.ExpectText(bar + "/b", "00:00:04", 0.1);
        Assert.Equal(order, Entrances(bar));
        Play.ExpectText(bar + "/b", "00:00:02", 3).ExpectNo(bar + "/b", 4);
        Assert.Equal(order.Replace("b ", ""), Entrances(bar));
        Assert.Null(ActivityCenterMgr.Instance.FindEntrance("b", position));
    }

    [Fact]
    public void An_entrance_goes_by_the_record_that_has_taken_the_place_of_its_own()
    {
        SignIn();
        Enter("a", Left, ", 'remainTime':7200");
        Play.ExpectText("TopLeft/a", "01:59", 2);
        Enter("a", Left, ", 'remainTime':600");
        Play.ExpectText("TopLeft/a", "00:09", 2);
        ActivityCenterMgr.Instance.GetActDataByID("a").SetDoneStatus(true);
        Play.ExpectNo("TopLeft/a", 0.5);
    }

    [Fact]
    public void The_new_flag_hides_the_red_dot_and_a_click_clears_that()
    {
        SignIn();
        var data = new Sample("a") { IsNew = true };
        Show(data);
        data.SetNoticeStatus(true);
        Play.Expect("a/NewFlag", 0).ExpectNo("a/RedPoint", 0);
        data.IsNew = false;
        EventCenter.Invoke(EventNames.RefreshActivityNotice, "another");
        Play.Expect("a/NewFlag", 0);
        EventCenter.Invoke(EventNames.RefreshActivityNotice);
        Play.ExpectNo("a/NewFlag", 0).Expect("a/RedPoint", 0).Click("a/Content").ExpectNo("a/RedPoint", 1);
        Assert.Equal(Left, data.ClickedAt);
    }

    [Fact]
    public void A_template_that_does_not_load_gives_the_standard_entrance_also_after_a_stopped_setup()
    {
        const string Name = "Common/MainEntrance/MainEntranceItem_GrowBox", Text = """<template><use kit="next/year"/></template>""";
        SignIn();
        Node bar = NodeSearch.Find("TopLeft")!;
        Archives.Replace(Name, Encoding.UTF8.GetBytes(Text), Template.Parse(Name, Text, Archives.Source));
        Play.AllowError("next/year").AllowError(Name);
        var data = new Sample(ActivityName.GrowBox);
        ActivityCenterMgr.Instance.InsertAct(data);
        data.RefreshStatus(true);
        bar.Restart();
        Play.Expect("TopLeft/starBox").Frames(5);
        Assert.NotNull(Assert.Single(bar.Children).Get<MainEntranceItem_Normal>());
        data.SetDoneStatus(true);
        Play.ExpectNo("TopLeft/starBox", 0.1);
    }

    [Theory]
    [InlineData(Left, "RightAttaching")]
    [InlineData(ActivityPosition.MainTopRight, "LeftAttaching")]
    public void A_widget_hangs_towards_the_middle_and_pops_out_after_the_tutorial(ActivityPosition position, string point)
    {
        SignIn();
        Global.userData.Guide = 1;
        Enter("b", position);
        Enter("a", position);
        Play.Frames(2);
        var widget = new Node("Widget").Add<Widget>();
        EventCenter.Invoke(EventNames.AttachMainEntranceHangItem, new MainEntranceHangItemInfo("a", widget.Node));
        Play.Seconds(1).ExpectNo("Widget", 0);

        Global.userData.Guide = 0;
        EventCenter.Invoke(EventNames.NewbieGuideFinish);
        Play.Seconds(0.4).Expect($"a/{point}/Widget", 0);
        Assert.Equal(1, widget.PoppedOut);
    }

    private static string Entrances(string bar) => string.Join(' ', NodeSearch.Find(bar)!.Children.Select(entrance => entrance.Name));

    private static void Enter(string id, ActivityPosition position, string more = "")
    {
        var data = new ActivityData(Json($"{{'id':'{id}', 'location':'{(int)position}'{more}}}"));
        ActivityCenterMgr.Instance.InsertAct(data);
        data.RefreshStatus(true);
    }

    private void Show(ActivityData data)
    {
        ActivityCenterMgr.Instance.InsertAct(data);
        data.RefreshStatus(true);
        Play.Expect(data.Id);
    }

    private sealed class Sample(string id) : ActivityData(Json($"{{'id':'{id}', 'location':'{(int)Left}'}}"))
    {
        public bool IsNew { get; set; }

        public ActivityPosition? ClickedAt { get; private set; }

        public override bool IsShowNewFlagOnMainEntrance => IsNew;

        protected override IEnumerator HandleEntranceClick(ActivityPosition position)
        {
            ClickedAt = position;
            yield break;
        }
    }

    private sealed class Widget : MainEntranceHangItemBase
    {
        public int PoppedOut { get; private set; }

        public override void OnAttachingPointActive() => PoppedOut++;
    }
}
