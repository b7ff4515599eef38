using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class GuideTests : MainScreenTest
{
    private const GuideID A = GuideID.UnionTask, B = GuideID.Puzzle, C = GuideID.ScratchCard;

    private readonly List<string> _story = [];

    public GuideTests() => SignIn();

    private static GuideMgr Mgr => GuideMgr.Instance;

    [Theory]
    [InlineData("A B", "A+ A- B+ B-")]
    [InlineData("A A B B", "A+ A- B+ B-")]
    [InlineData("c A", "c+ c- A+ A-")]
    [InlineData("A c B", "A+ A- c+")]
    public void Guides_take_turns_and_an_optional_one_makes_way_only_for_what_comes_while_it_runs(string started, string story)
    {
        foreach (string name in started.Split(' '))
        {
            Mgr.StartGuide(name == "c" ? new Hint(_story) : Timed(name));
            Play.Frames(5);
        }

        Play.Seconds(4);
        Assert.Equal(story, string.Join(' ', _story));
        Assert.Equal((false, story.EndsWith('+')), (Mgr.IsGuideing, Mgr.IsGuidingIncludeOptional));
    }

    [Fact]
    public void What_a_feature_starts_after_the_logout_does_not_wait_for_the_next_player()
    {
        EventCenter.Invoke(EventNames.Logout);
        Mgr.StartGuide(Timed("A"));
        Play.Expect("LoginButtons/GuestButton").ChooseGuest().ExpectGame().ExpectNoGuide();
        Assert.Empty(_story);

        Mgr.StartGuide(Timed("B"));
        Play.ExpectNoGuide();
        Assert.Equal("B+ B-", string.Join(' ', _story));
    }

    [Fact]
    public void What_a_guide_queues_comes_before_those_that_waited_behind_it()
    {
        foreach (string name in (string[])["X", "A", "B"]) Mgr.StartGuide(Timed(name));
        Play.Until(() => _story.Contains("A+"), () => "A has not begun");
        Mgr.StartGuide(Timed("C"));
        Play.ExpectNoGuide();
        Assert.Equal("X+ A+ C+ B+", string.Join(' ', _story.Where(line => line.EndsWith('+'))));
    }

    [Fact]
    public void A_second_exit_neither_ends_the_next_guide_nor_keeps_the_screen()
    {
        Scripted first = Timed("A");
        Mgr.StartGuide(first);
        Mgr.StartGuide(Timed("B"));
        Play.Frames(10);
        first.Exit();
        Play.Frames(1);
        first.Exit();
        Play.Frames(10);
        Assert.Equal(("A+ A- B+", true), (string.Join(' ', _story), Mgr.IsForceGuideingById(B)));

        // A guide takes the screen as soon as it is made. This one is not started, as the old B is still ending, so it must give the screen back.
        Mgr.StopGuide(B);
        Play.Frames(1);
        Mgr.StartGuide(Timed("B"));
        ExpectScreenBack();
    }

    [Theory]
    [InlineData("throws")]
    [InlineData("target destroyed before")]
    [InlineData("target destroyed meanwhile")]
    [InlineData("target switched off")]
    [InlineData("window left")]
    [InlineData("stopped in a dialog")]
    [InlineData("stopped in a wait")]
    public void Every_way_out_gives_the_screen_back(string way)
    {
        Node button = MakeTarget();
        GuideConfig.Instance.GetTargetConfigItem(GuideTargetID.RecruitmentBtn)!.IsNeedWin = way == "window left";
        if (way == "target destroyed before") button.DestroyNow();
        Mgr.StartGuide(new Scripted(A, guide => way switch
        {
            "throws" => throw new InvalidOperationException("A broken step"),
            "stopped in a dialog" => Scripted.Talk(151),
            "stopped in a wait" => Scripted.Pause(60),
            _ => guide.Point(GuideTargetID.RecruitmentBtn),
        }));
        Play.AllowError("A broken step").Seconds(1);
        Assert.Equal(way is not ("throws" or "target destroyed before"), Mgr.IsGuideing);

        if (way == "target destroyed meanwhile") button.Destroy();
        else if (way == "target switched off") button.SetActive(false);
        else if (way == "window left") Mgr.CurrentWinName = "UIShop";
        else Mgr.StopGuide(A);
        ExpectScreenBack();
    }

    [Fact]
    public void The_click_does_its_own_work_and_does_not_dismiss_the_dialog_that_follows()
    {
        int clicks = 0;
        MakeTarget().Require<Button>().DefaultClick = () => clicks++;
        Mgr.StartGuide(new Scripted(A, Steps));
        Play.Expect(GuideSteps.Finger).Key(Key.Escape).ClickAt(478, 48).Swipe(320, 600, -250, 0).ExpectPage("Wheel").ExpectWindow(MainScreen, 0);
        Play.FollowFinger(GuideTargetID.RecruitmentBtn).Seconds(1).ReadDialog("lucky").ReadDialog("energy").Click("Target");
        ExpectScreenBack();
        Assert.Equal(2, clicks);

        static IEnumerator Steps(Scripted guide)
        {
            yield return guide.Point(GuideTargetID.RecruitmentBtn);
            yield return Scripted.TalkOf(GuideTargetID.RecruitmentBtn, 151, 9999, 222);
        }
    }

    [Fact]
    public void A_guide_that_needs_the_wheel_page_leads_there_through_its_mask()
    {
        Play.Click("NavShop").ExpectPage("Shop");
        Mgr.StartGuide(new Scripted(A, guide => guide.ToWheel()));
        Play.FollowFinger(GuideTargetID.NaviWheel).ExpectPage("Wheel");
        ExpectScreenBack();
    }

    [Theory]
    [InlineData(0f, 9.0, false)]
    [InlineData(4f, 3.8, false)]
    [InlineData(4f, 4.2, true)]
    [InlineData(1f, 1.4, false)]
    [InlineData(1f, 1.7, true)]
    public void A_dialog_outlasts_a_hasty_click_and_with_a_time_goes_by_itself(float display, double after, bool gone)
    {
        GuideConfig.Instance.GetDialogConfigItem(151)!.Dislay = display;
        Mgr.StartGuide(new Scripted(A, _ => Scripted.Talk(151)));
        const double Early = 0.5;
        Play.Expect(GuideSteps.Dialog).Seconds(Early).ClickAt(320, 800).Seconds(after - Early - 0.05);
        Assert.Equal(gone, NodeSearch.Find(GuideSteps.Dialog) is null);
    }

    [Theory]
    [InlineData(0f)]
    [InlineData(9f)]
    public void A_press_that_began_before_a_dialog_does_not_end_it(float display)
    {
        GuideConfig.Instance.GetDialogConfigItem(151)!.Dislay = display;
        Mgr.StartGuide(new Scripted(A, Steps));
        Play.Seconds(0.5).PressAt(320, 800).Expect(GuideSteps.Dialog + "/Next").Release().Seconds(0.5).Expect(GuideSteps.Dialog, 0);
        Play.ClickAt(320, 800).Seconds(0.2).ExpectNo(GuideSteps.Dialog, 0);

        static IEnumerator Steps(Scripted guide)
        {
            yield return Scripted.Pause(1);
            yield return Scripted.Talk(151);
        }
    }

    [Fact]
    public void A_double_click_on_the_last_words_presses_nothing_behind_them()
    {
        Mgr.StartGuide(new Scripted(A, _ => Scripted.Talk(151)));
        Play.Expect(GuideSteps.Dialog + "/Next");
        Vector2 spin = NodeSearch.Find("WheelButton")!.ScreenCenter;
        Play.Poke(spin.X, spin.Y, 0.05, 0.25).Poke(spin.X, spin.Y, 0.05, 0.6).ExpectNoGuide();
        Assert.False(Wheel.Instance!.IsPlaying);
        Play.Poke(spin.X, spin.Y, 0.05, 0.2);
        Assert.True(Wheel.Instance!.IsPlaying);
    }

    /// <summary>At the third press the guide lets go, and opens its mask.</summary>
    [Fact]
    public void A_double_click_beside_the_finger_is_one_press_and_reaches_nothing_behind_the_mask()
    {
        MakeTarget();
        Mgr.StartGuide(new Scripted(A, static guide => guide.Point(GuideTargetID.RecruitmentBtn)));
        Play.Expect(GuideSteps.Finger).Seconds(0.5);
        Vector2 spin = NodeSearch.Find("WheelButton")!.ScreenCenter;
        for (int press = 1; press <= 3; press++)
        {
            Play.Poke(spin.X, spin.Y, 0.05, 0.15).Poke(spin.X, spin.Y, 0.05, 0.6);
            Assert.Equal(press < 3, Mgr.IsGuideing);
        }

        Assert.False(Wheel.Instance!.IsPlaying);
    }

    [Theory]
    [InlineData(300, 95, 40, -100, "300x95 at 40 -100", "600x190 0.5")]
    [InlineData(120.5f, 201.5f, 0.5f, 1.5f, "120x202 at 0 2", "120x202 1")]
    [InlineData(0, 0, 0, 0, "0x0 at 0 0", "0x0 1")]
    public void The_panels_cover_all_but_the_hole(float width, float height, float x, float y, string hole, string frame)
    {
        Mgr.StartGuide(Timed("A"));
        Play.Expect("UIGuide/Mask");
        GuideMaskNew mask = Find<GuideMaskNew>("UIGuide/Mask")!;
        mask.clickArea.Size = new Vector2(width, height);
        mask.clickArea.AnchoredPosition = new Vector2(x, y);
        Play.Frames(1);

        Rect area = mask.clickArea;
        Rect picture = mask.clickAreaChild;
        Assert.Equal(hole, $"{area.Width}x{area.Height} at {area.AnchoredPosition.X} {area.AnchoredPosition.Y}");
        Assert.Equal(frame, $"{picture.Width}x{picture.Height} {picture.Node.LocalScale.X}");
        Box[] panels = [.. new[] { mask.top, mask.bottom, mask.left, mask.right }.Select(it => new Box(it.Node.ScreenCenter - it.Size / 2, it.Size))];
        for (float px = 0.25f; px < Screen.Size.X; px += 3)
            for (float py = 0.25f; py < Screen.Size.Y; py += 3)
                Assert.Equal(mask.Hole.Contains(new Vector2(px, py)) ? 0 : 1, panels.Count(panel => panel.Contains(new Vector2(px, py))));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void No_guide_holds_whoever_does_anything_else_or_nothing(bool presses)
    {
        string[] commands =
            ["island 6 1 1 1 1 1", "unlock all", "guides-unseen 41 44", "activity start pic 5d", "activity start slingshot 5d"];
        foreach (string command in commands) Server(command);
        Play.StartClient().SignIn().CloseGreetings();
        GuideID[] guides =
        [
            GuideID.Pet, GuideID.Bet, GuideID.OreIsland, GuideID.SkinSystem, GuideID.Union, GuideID.GuardCard, GuideID.Puzzle,
            GuideID.VadedIvor, GuideID.Recruitment, GuideID.NewUserWheelAndBuild,
        ];
        foreach (GuideID id in guides)
        {
            Play.ExpectNoGuide().ExpectWheelFree().Guide(id, 1);
            double held = 0;
            Play.Until(() =>
            {
                if (NodeSearch.Find(GuideSteps.Dialog + "/Next") is { } next)
                    Play.ClickAt(next.ScreenCenter.X, next.ScreenCenter.Y);
                else if (NodeSearch.Find(GuideSteps.Finger) is not { } finger) return false;
                else if (!Mgr.IsGuideing) return true;
                else if (presses && held % 1 < Time.Delta)
                    Play.ClickAt(finger.ScreenPosition.X < 320 ? 600 : 40, finger.ScreenPosition.Y < 569 ? 1000 : 300);
                held += Time.Delta;
                return false;
            }, () => $"{id} holds the player", 40);
            Assert.InRange(held, 1, presses ? 5 : 20.5);
            Mgr.ExitCurrentGuide();
            UIManager.Instance.CloseAllWinNotBottom(WinID.None);
        }
    }

    [Fact]
    public void The_hand_of_a_lesson_that_has_let_go_is_not_seen_over_a_chart_without_its_button()
    {
        Mgr.StartGuide(new Scripted(A, static guide => guide.Point(GuideTargetID.NaviWheel)));
        Play.Expect(GuideSteps.Finger).Seconds(0.5);
        for (int presses = 0; presses < 3; presses++) Play.ClickAt(320, 600).Seconds(0.6);
        Play.Expect(GuideSteps.Finger).OpenChart().Seconds(1).ExpectNo(GuideSteps.Finger, limit: 0);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_a_guide_waits_for_in_vain_holds_nobody(bool masked)
    {
        Mgr.StartGuide(new Scripted(A, _ => Scripted.WaitInVain(masked)));
        Play.Seconds(19);
        Assert.True(Mgr.IsGuideing);
        Play.Seconds(2).ExpectWheelFree(1).Swipe(520, 760, -380, 0).ExpectView("Build");
    }

    [Fact]
    public void A_report_counts_only_when_the_server_has_taken_it()
    {
        Server("refuse 1 100018 guideMark/set");
        Mgr.ReportGuide(B);
        Mgr.ReportGuide(GuideID.Bet);
        Play.AllowError("guideMark/set").Seconds(1);
        Assert.NotEqual(Mgr.IsGuideFinish(B), Mgr.IsGuideFinish(GuideID.Bet));

        Mgr.InitGuideFinishData(1 << 4 | 1L << 49);
        Assert.Equal([GuideID.Bet, GuideID.WheelSeal], Enum.GetValues<GuideID>().Where(Mgr.IsGuideFinish));
        Play.Guide(GuideID.Bet);
        Mgr.ActiveGuide(GuideID.Story);
        Mgr.ActiveGuide(GuideID.NewUserWheelAndBuild, "no number");
        ExpectScreenBack(0.1);
    }

    private static Node MakeTarget()
    {
        var node = new Node("Target", Global.Canvas!.Top.Node) { Layer = Global.Canvas.Top.Node.Layer };
        node.Add<Cover>().Rect.Size = new Vector2(200, 80);
        node.Add<Button>();
        Mgr.SetTarget(GuideTargetID.RecruitmentBtn, node);
        return node;
    }

    [Theory]
    [InlineData(GuideTargetID.ActivityUnlockBtn, true)]
    [InlineData(GuideTargetID.WishTreeEntrance, false)]
    public void An_activity_guide_leads_to_its_entrance_or_gives_up_on_it(GuideTargetID target, bool comes)
    {
        Server("activity start unlock");
        Play.StartClient().SignIn();
        Mgr.StartGuide(new ToActivity("unlock", target));

        if (comes) Play.FollowFinger(target).ExpectWindow(WinID.UIFucUnlock).ExpectNoGuide().Key(Key.Escape);
        else Play.Seconds(9).Expect("UIGuide/Mask", 0);
        ExpectScreenBack();
    }

    private void ExpectScreenBack(double limit = 4)
    {
        Play.ExpectNoGuide(limit).ExpectWheelFree(1).Swipe(520, 760, -380, 0).ExpectView("Build");
        Assert.True(UIInform.CanShow && GameStateMgr.Instance.CameraSwipEnabled);
    }

    private Scripted Timed(string name)
    {
        return new Scripted(name switch { "A" => A, "B" => B, "C" => C, _ => GuideID.Dungeon }, Steps) { Left = () => _story.Add(name + "-") };

        IEnumerator Steps(Scripted _)
        {
            _story.Add(name + "+");
            yield return Wait.Seconds(1);
        }
    }

    private sealed class Scripted(GuideID id, Func<Scripted, IEnumerator> steps) : ForceGuideBase(id)
    {
        public Action? Left { get; init; }

        public static IEnumerator Talk(int dialogId) => ShowDialogListOnMask(dialogId);

        public static IEnumerator TalkOf(GuideTargetID target, params int[] ids) => ShowDialogListMaskTarget(target, ids);

        public static IEnumerator WaitInVain(bool masked)
        {
            SetMaskActive(masked);
            return WaitForCameraStatus(CameraStatus.Skin);
        }

        public static IEnumerator Pause(float seconds) => WaitForTime(seconds);

        public IEnumerator Point(GuideTargetID target) => ShowFingerWithMask(target);

        public IEnumerator ToWheel() => WaitForCanAtiveGuide();

        protected internal override void OnGuideExit()
        {
            base.OnGuideExit();
            Left?.Invoke();
        }

        protected override IEnumerator MainGuide() => steps(this);
    }

    private sealed class ToActivity(string id, GuideTargetID target) : ActivityGuide(A)
    {
        protected override IEnumerator MainGuide() => StartActivityGuide(id, target);
    }

    private sealed class Hint(List<string> story) : OptionalGuideBase(C)
    {
        protected internal override void OnGuideExit() => story.Add("c-");

        protected override IEnumerator MainGuide()
        {
            story.Add("c+");
            yield break;
        }
    }
}
