namespace Tidewarden.UnitTests;

public sealed class BodyTests : WorldTest
{
    private readonly Node _shell;
    private readonly Body _body;
    private readonly List<string> _touched = [];

    public BodyTests()
    {
        _shell = new Node("Shell") { LocalScale = new Vector3(0.2f) };
        _shell.Add<BoxCollider>();
        _body = _shell.Add<Body>();
        _body.Touched += other => _touched.Add(other.Node.Name);
    }

    [Theory]
    [InlineData(30)]
    [InlineData(45)]
    public void It_lands_where_the_aim_says_at_any_frame_rate(int frameRate)
    {
        Time.FrameRate = frameRate;
        _body.Velocity = new Vector3(3, 17.5f, 0);
        _body.Stepping += () => _body.AddForce(new Vector3(0, -35, 0));
        World.StepSeconds(1);
        Assert.True(Vector3.Distance(new Vector3(3, 0, 0), _shell.Position) < 1e-3f, $"{_shell.Position}");
    }

    [Fact]
    public void A_fast_body_touches_thin_things_in_order_and_stops_at_the_one_that_stops_it()
    {
        Wall("behind", 9);
        Wall("shield", 6);
        Wall("off", 1).Enabled = false;
        Wall("beside", 2).Center = new Vector3(0, 0.7f, 0);
        new Node("ball") { Position = new Vector3(3, 0.55f, 0) }.Add<SphereCollider>();
        _body.Touched += other => _body.Velocity *= other.Node.Name == "shield" ? 0 : 1;
        _body.Velocity = new Vector3(1000, 0, 0);
        World.StepSeconds(1);
        Assert.Equal(["ball", "shield"], _touched);
        Assert.Equal(6 - 0.005f - 0.1f, _shell.Position.X, 1e-3f);
    }

    [Fact]
    public void A_slow_pass_is_one_contact_and_a_turned_box_counts_as_turned()
    {
        BoxCollider wall = Wall("wall", 2);
        wall.Size = new Vector3(0.01f, 3, 1);
        wall.Node.LocalEuler = new Vector3(0, 0, 90);
        _body.Velocity = Vector3.UnitX;
        World.StepSeconds(0.5);
        Assert.Single(_touched);
        World.StepSeconds(4);
        Assert.Single(_touched);
    }

    private static BoxCollider Wall(string name, float x) =>
        new Node(name) { Position = new Vector3(x, 0, 0) }.Add<BoxCollider>(box => box.Size = new Vector3(0.01f, 1, 1));
}
