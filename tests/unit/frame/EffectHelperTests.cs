namespace Tidewarden.UnitTests;

public sealed class EffectHelperTests : EffectTest
{
    [Theory]
    [InlineData(new[] { 0.5f }, 0.5f)]
    [InlineData(new[] { 0.5f, 0.5f }, 0.5f)]
    [InlineData(new[] { 0.5f, 1 }, 1)]
    [InlineData(new[] { 0.5f, 0, -3 }, 0.5f)]
    [InlineData(new[] { 0.5f, 0, 2 }, 2)]
    public void An_effect_ends_at_the_last_scale_above_zero(float[] scales, float expected)
    {
        Node node = Make("""
            <Particles startSpeed="100" startSize="20" gravity="8" drag="3"/><ParticleScaler/>
            <node name="Tail"><Trail startWidth="10" endWidth="4"/></node><node name="Off" active="false"><Trail startWidth="10"/></node>
            """);
        ParticleScaler scaler = node.Require<ParticleScaler>();
        Particles particles = node.Require<Particles>();
        Trail tail = node.Require<Trail>("Tail");
        Array.ForEach(scales, scaler.ChangeScale);

        float[] factors =
            [scaler.particleScale, node.LocalScale.Y, particles.StartSpeed.Y / 100, particles.Gravity / 8, tail.StartWidth / 10, tail.EndWidth / 4];
        Assert.All(factors, factor => Assert.Equal(expected, factor));
        Assert.Equal((3, 10), (particles.Drag, node.Require<Trail>("Off").StartWidth));

        // What is drawn grows once, although both the node and the particles have.
        var mesh = new QuadMesh();
        particles.Emit();
        particles.Build(mesh, Quaternion.Identity);
        Assert.Equal(20 * expected, Vector3.Distance(mesh.Corners[0].Position, mesh.Corners[1].Position) / node.Parent!.WorldScale.X, 0.01);
    }

    [Fact]
    public void Effects_clear_themselves_away_when_their_last_particle_is_over()
    {
        const string Shots = """<Particles burst="1" duration="0" life="0.2"/><node><Particles burst="1" duration="0" life="1"/></node>""";
        Node destroyed = Make(Shots + "<AutoDestoryParticle/>");
        Node hidden = Make(Shots + "<AutoDeactiveParticle/>");
        World.StepSeconds(0.95);
        Assert.Equal((false, true), (destroyed.IsDestroyed, hidden.Active));
        World.StepSeconds(0.8);
        Assert.True(destroyed.IsDestroyed);
        Assert.False(hidden.Active);
        Assert.False(hidden.IsDestroyed);
    }

    [Fact]
    public void A_looping_effect_is_complained_of_and_goes_after_a_minute()
    {
        Node node = Make("""<node name="Fire"><Particles loop="true"/><AutoDestoryParticle/></node>""").Find("Fire")!;
        AssertTakes(60, () => node.IsDestroyed);
        Assert.EndsWith("Loop particle can't be auto Destory. Name: Fire", TakeErrors().Single());
    }

    [Theory]
    [InlineData(1080, 1920, 1)]
    [InlineData(1080, 2340, 1.2185)]
    [InlineData(1536, 2048, 1.1854)]
    public void A_full_screen_effect_grows_beyond_the_usual_shapes(float width, float height, double scale) =>
        Assert.Equal(scale, FullScreenScaler.ScaleFor(new Vector2(width, height)), 0.0005);

    [Fact]
    public void A_fading_sprite_waits_shows_and_goes()
    {
        var sprite = Make("<SpriteRenderer/><AutoFadeOutSpriteRenderer/>").Require<SpriteRenderer>();
        World.StepSeconds(0.45);
        Assert.Equal(0, sprite.Color.A);
        World.StepSeconds(0.5);
        Assert.Equal(1, sprite.Color.A);
        AssertTakes(0.55, () => sprite.IsDestroyed);
    }

    [Fact]
    public void A_turning_node_goes_on_evenly_beyond_its_first_round_and_stops_when_disabled()
    {
        Node node = Make("<DoRotate/>");
        World.StepSeconds(2.4);
        node.Require<DoRotate>().Enabled = false;
        World.StepSeconds(0.5);
        Assert.Equal(0, Maths.DeltaAngle(-72, node.LocalEuler.Z), 4.1);
    }

    [Theory]
    [InlineData(-1, 4)]
    [InlineData(3000, 3000)]
    public void The_setters_of_order_and_speed_do_their_work_and_go(int queue, int order)
    {
        const string Clip = """<ClipPlayer clip="kit/bob"/>""";
        Node node = Make($"""
            <node name="Flat"><SpriteRenderer order="4"/><MaterialSetter renderQueue="{queue}"/>{Clip}</node>
            <node name="Tail"><Trail order="4"/><MaterialSetter renderQueue="{queue}"/></node>
            <node name="Off" active="false">{Clip}</node><AnimationSpeed speed="3"/>
            """);
        World.StepSeconds(0.1);
        Assert.Equal((order, order), (node.Require<SpriteRenderer>("Flat").Order, node.Require<Trail>("Tail").Order));
        Assert.Equal((3, 1), (node.Require<ClipPlayer>("Flat").Speed, node.Require<ClipPlayer>("Off").Speed));
        Assert.Equal((null, null), (node.GetBelow<MaterialSetter>(), node.Get<AnimationSpeed>()));
    }

    [Fact]
    public void A_roadmap_runs_as_a_routine_a_point_a_frame()
    {
        var node = new Node("Walker", new Node("Parent") { Position = Vector3.One });
        var walk = new MoveByRoadmap(node, [Vector3.UnitX, Vector3.UnitY], isLocal: false);
        Routine routine = Routines.RunKept(walk);
        Assert.Equal((1, Vector3.UnitX), (walk.Current, node.Position));
        StepUntil(() => routine.IsDone, 0.1);
        Assert.Equal(Vector3.UnitY, node.Position);

        Assert.False(new MoveByRoadmap(node, null, isLocal: true).MoveNext());
        Assert.EndsWith("Invalid Arguments.", TakeErrors().Single());
    }
}
