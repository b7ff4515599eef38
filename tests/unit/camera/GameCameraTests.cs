using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class GameCameraTests : PlayTest
{
    public GameCameraTests() => Play.SignIn().ExpectView("Wheel");

    private static GameCamera Rig => Global.Camera!;

    private static string CamerasOn => string.Concat(Enumerable.Range(0, 3).Where(index => Rig.GetCamera(index).Enabled));

    [Fact]
    public void Every_view_is_reached_with_its_camera_and_left_again()
    {
        Vector3 home = Rig.GetCamera(GameCamera.Wheel).Node.Position;
        foreach (CameraStatus status in Enum.GetValues<CameraStatus>())
        {
            (CameraStatus final, string cameras) = status switch
            {
                CameraStatus.Main or CameraStatus.Wheel or CameraStatus.WheelUpgrade => (CameraStatus.Wheel, "0"),
                CameraStatus.Build or CameraStatus.BrokeProtect or CameraStatus.NoviceIslandAppear => (CameraStatus.Build, "1"),
                CameraStatus.Seal or CameraStatus.Skin or CameraStatus.FinishIslandShare => (status, "0"),
                >= CameraStatus.AttackPrepare => (status, "2"),
                _ => (status, ""),
            };
            Play.View($"{status}").ExpectView($"{final}", 3);
            Assert.Equal((status, cameras), (status, CamerasOn));

            Play.View("Wheel").ExpectView("Wheel", 3).Seconds(0.6).ExpectInput();
            Assert.Equal((status, "0", home), (status, CamerasOn, Rig.GetCamera(GameCamera.Wheel).Node.Position));
        }
    }

    [Fact]
    public void A_change_to_the_page_that_is_already_selected_ends()
    {
        Play.View("Build").ExpectView("Build");
        Vector3 home = Rig.CameraComponent.Node.Position;

        Play.View("FinishIslandShare").View("Build").ExpectView("Build", 2);

        Assert.Equal(home, Rig.CameraComponent.Node.Position);
    }

    [Fact]
    public void A_jump_that_the_pages_never_make_does_not_stop_the_queue()
    {
        Play.View("Build").View("Skin");
        NavigationMgr.Instance.JumpToAssignedPage(NavigationPageIndex.GuardCard);
        Play.ExpectView("Skin", 5);
    }

    [Fact]
    public void Views_come_in_order_although_their_caller_is_stopped_or_throws()
    {
        var reached = new List<CameraStatus>();
        Routine stopped = CoroutineProxy.Start(Rig.Play(CameraStatus.Help, null, () => throw new InvalidOperationException("on purpose")));
        Routine waiting = CoroutineProxy.Start(Rig.Play(CameraStatus.Help, null, () => reached.Add(Rig.Status)));
        CoroutineProxy.Start(Rig.Play(CameraStatus.Main, null, () => reached.Add(Rig.Status)));
        stopped.Stop();

        Play.AllowError("on purpose").Until(() => waiting.IsDone, () => "the queue stands still");

        Assert.Equal([CameraStatus.Help, CameraStatus.Wheel], reached);
    }

    [Fact]
    public void After_a_round_that_ends_on_the_build_page_the_wheel_is_where_it_was()
    {
        Node lens = Rig.GetCamera(GameCamera.Wheel).Node;
        Vector3 home = lens.Position;
        Play.View("AttackPrepare").ExpectView("AttackPrepare");
        NavigationMgr.Instance.JumpToAssignedPage(NavigationPageIndex.Build);
        Play.Seconds(1);
        Assert.Equal((CameraStatus.AttackPrepare, "2"), (Rig.Status, CamerasOn));

        Play.View("Main").ExpectView("Build").Click("NavWheel").ExpectView("Wheel").Seconds(0.5);

        Assert.Equal(home, lens.Position);
    }

    [Fact]
    public void Half_way_between_the_pages_each_camera_has_half_of_the_screen()
    {
        NavigationMgr.Instance.SetCurrentTotalProgress(0.625f);
        Camera wheel = Rig.GetCamera(GameCamera.Wheel);
        Camera island = Rig.GetCamera(GameCamera.Build);

        Assert.Equal(0.5f, wheel.Viewport.Right, 0.001f);
        Assert.Equal(0.5f, island.Viewport.Left, 0.001f);
        Assert.Equal(1, island.Viewport.Right, 0.001f);
        Assert.Equal(0, wheel.WorldToScreen(MainSceneLayout.Helm).X, 20f); // it has moved with its page
        Assert.Equal(640, island.WorldToScreen(MainSceneLayout.Home).X, 20f);
    }

    [Fact]
    public void Zooms_add_up_and_shakes_overlap_and_both_leave_no_trace()
    {
        Camera camera = Rig.CameraComponent;
        float field = camera.FieldOfView;
        Vector3 place = camera.Node.Position;
        foreach (float ratio in (float[])[2, 0, 2])
        {
            Rig.SetScale(GameCamera.Wheel, ratio, 0.5f);
            CoroutineProxy.Start(Rig.Shake(1));
            Play.Seconds(0.6);
        }

        Assert.Equal(field / 4, camera.FieldOfView, 0.001f);
        Assert.NotEqual(place, camera.Node.Position);
        Rig.ResetScale(GameCamera.Wheel, 0.5f);
        Play.Seconds(0.6);
        Assert.Equal(field, camera.FieldOfView);
        Assert.Equal(place, camera.Node.Position);
        Assert.False(Rig.IsShaking);
    }

    [Fact]
    public void A_shake_rolls_the_camera_about_its_own_line_of_sight_and_ends_by_itself()
    {
        Node camera = Rig.CameraComponent.Node;
        camera.LocalEuler = new Vector3(30, 40, 0);
        Quaternion rest = camera.LocalRotation;
        Vector3 sight = camera.Forward;
        var shaker = new Node("Shaker").Add<Shaker>(made =>
        {
            made.eulerAnglesRange = new Vector3(0, 0, 10);
            made.duration = 0.5f;
        });

        shaker.Shake();
        float widest = 0;
        for (int frame = 0; frame < 20; frame++)
        {
            Play.Frames(1);
            Assert.Equal(0, Vector3.Distance(sight, camera.Forward), 0.001f);
            widest = Math.Max(widest, Math.Abs(Maths.DeltaAngle(0, camera.LocalEuler.Z)));
        }

        Assert.InRange(widest, 2, 10);
        Play.Seconds(0.2);
        Assert.Equal((rest, false), (camera.LocalRotation, shaker.Enabled));
    }
}
