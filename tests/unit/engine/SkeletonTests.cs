namespace Tidewarden.UnitTests;

public sealed class SkeletonTests : WorldTest, IAssetSource
{
    private const string Arm = """
        pictures Arm/
        bone upper at=0,100 angle=90
        bone hand on=upper at=50,0
        slot upper picture=sleeve
        slot hand picture=open at=10,0
        skin gloved
          shut=mitten
        animation lift
          upper angle 0=0 1=-90
          hand picture 0.5=shut
          hand order 0.5=-1
          event 0.5 grab
        animation reach
          hand shift 0=100,0 1=100,0
          event 0 out
        animation still
          length 1
        """;

    private readonly Dictionary<string, Sprite> _sprites = [];
    private readonly List<string> _told = [];
    private readonly Skeleton _skeleton;

    public SkeletonTests()
    {
        _skeleton = new Node("Arm").Add<Skeleton>(skeleton => skeleton.Data = SkeletonData.Parse("Arm", Arm, this));
        _skeleton.Fired += what => _told.Add(what.Name);
        _skeleton.Completed += play => _told.Add($"{play.Animation.Name} ended");
    }

    private Vector2 Hand => Vector2.Round(_skeleton.FindBone("hand")!.Value.Translation);

    public object Find(Type kind, string name) => _sprites[name] = new Sprite(Texture.White, new Box(_sprites.Count, 0, 20, 20));

    [Fact]
    public void Bones_carry_their_children_their_pictures_and_their_followers()
    {
        Node follower = new("Follower", _skeleton.Node);
        follower.Add<BoneFollower>().Bone = "hand";
        Assert.Equal(new Vector2(0, 150), Hand);
        _skeleton.Play("lift");
        _skeleton.Play("reach", track: 1);
        World.Step(1);
        Assert.Equal(new Vector2(150, 100), Hand);
        Assert.True(Vector3.Distance(new Vector3(1.5f, 1, 0), follower.Position) < 1e-4f);
        Assert.True(Vector3.Distance(new Vector3(1.5f, 0.9f, 0), Drawn().Corners[0].Position) < 1e-4f);
    }

    [Fact]
    public void Keys_skins_and_attachments_decide_what_is_drawn_and_in_which_order()
    {
        Assert.Equal("Arm/sleeve Arm/open", Pictures());
        _skeleton.Play("lift")!.Time = 0.75f;
        _skeleton.Step(0);
        Assert.Equal("Arm/shut Arm/sleeve", Pictures());
        _skeleton.Skin = "gloved";
        Assert.Equal("Arm/mitten Arm/sleeve", Pictures());
        _skeleton.Attach("hand", (Sprite)Find(typeof(Sprite), "prize"));
        _skeleton.Play("still");
        Assert.Equal("Arm/sleeve prize", Pictures());
        Assert.Empty(_told);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(150)]
    public void A_queue_tells_every_event_and_every_round_however_frames_fall(int frames)
    {
        SkeletonPlay first = _skeleton.Play("lift", speed: 2)!;
        _skeleton.Queue("reach", loop: true);
        for (int i = 0; i < frames; i++) World.Step(2.75f / frames);
        Assert.Equal(["grab", "lift ended", "out", "reach ended", "out", "reach ended", "out"], _told);
        Assert.True(first.IsDone);
        Assert.Equal(0.25f, _skeleton.Current()!.Time, 1e-3f);
        Assert.False(_skeleton.RoundEnd().IsDone);
    }

    [Fact]
    public void A_mix_goes_from_the_last_pose_and_a_frozen_skeleton_moves_by_hand_only()
    {
        _skeleton.SetMix("reach", "still", 1);
        _skeleton.Play("reach");
        World.Step(0.5f);
        _skeleton.Play("still");
        _skeleton.Frozen = true;
        World.Step(5);
        Assert.Equal(new Vector2(0, 250), Hand);
        _skeleton.Step(0.5f);
        Assert.Equal(new Vector2(0, 200), Hand);
    }

    [Fact]
    public void Off_and_on_starts_over_and_lets_waiters_go()
    {
        _skeleton.Animation = "lift";
        _skeleton.Then = "still";
        World.Step(1.5f);
        IOperation round = _skeleton.RoundEnd();
        _skeleton.Node.Restart();
        Assert.True(round.IsDone);
        Assert.Equal("lift", _skeleton.Current()!.Animation.Name);
        Assert.Equal(new Vector2(0, 150), Hand);
    }

    [Fact]
    public void A_loop_allocates_nothing()
    {
        var skeleton = new Node("Other").Add<Skeleton>(other =>
        {
            other.Data = _skeleton.Data;
            other.Animation = "lift";
            other.Loop = true;
        });
        var mesh = new QuadMesh();
        Assert.Equal(0, Garbage.Of(() =>
        {
            for (int frame = 0; frame < 100; frame++)
            {
                World.Step();
                mesh.Clear();
                skeleton.Build(mesh, Quaternion.Identity);
            }
        }));
    }

    private QuadMesh Drawn()
    {
        var mesh = new QuadMesh();
        _skeleton.Build(mesh, Quaternion.Identity);
        return mesh;
    }

    private string Pictures() =>
        string.Join(' ', Drawn().Corners.ToArray().Chunk(4).Select(quad => _sprites.Single(sprite => sprite.Value.Uv.Min == quad[0].Uv).Key));
}
