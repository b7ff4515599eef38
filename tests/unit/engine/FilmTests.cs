namespace Tidewarden.UnitTests;

public sealed class FilmTests : WorldTest
{
    private const string Voyage = """
        <template>
          <ClipPlayer clip="Voyage"/>
          <node name="Ship"><AudioSource clip="Waves" volume="0.8"/></node>
        </template>
        """;

    private readonly Film _film;
    private int _endings;

    public FilmTests()
    {
        _film = new Node("Cinema").Add<Film>(film => film.Scene = Template.Parse("Voyage", Voyage, new Assets()));
        _film.Ended += () => _endings++;
    }

    private Node? Ship => _film.Node.Find("Voyage/Ship");

    [Fact]
    public void It_waits_unseen_until_it_is_played_and_ends_with_its_clip()
    {
        _film.Volume = 0.5f;
        _film.Prepare();
        World.StepSeconds(3);
        Assert.True(_film.IsPrepared);
        Assert.False(_film.IsPlaying);
        Assert.Equal(2, _film.Length);
        Assert.False(Ship!.ActiveInTree);

        _film.Play();
        World.Step(0.5f);
        AudioSource waves = Ship.Require<AudioSource>();
        Assert.True(_film.IsPlaying);
        Assert.Equal(5, Ship.LocalPosition.X);
        Assert.True(waves.IsPlaying);
        Assert.Equal(0.4f, waves.Volume);

        World.StepSeconds(2);
        Assert.False(_film.IsPlaying);
        Assert.Equal(1, _endings);
        Assert.Null(Ship);
    }

    [Fact]
    public void A_skipped_film_does_not_end_and_begins_anew()
    {
        _film.Play();
        World.StepSeconds(1);
        _film.Stop();
        World.StepSeconds(2);
        Assert.Equal((false, 0), (_film.IsPlaying, _endings));

        _film.Play();
        World.Step(0.5f);
        Assert.Equal(5, Ship!.LocalPosition.X);
    }

    private sealed class Assets : IAssetSource
    {
        public object Find(Type kind, string name) =>
            kind == typeof(Clip) ? Clip.Parse(name, "Ship x 0=0 2=20") : SoundTests.Steady(frames: Mixer.SampleRate);
    }
}
