namespace Tidewarden.UnitTests;

public sealed class BackgroundMusicTests : WorldTest
{
    public BackgroundMusicTests()
    {
        BackgroundMusic.Init();
        BackgroundMusic.Init();
        World.StepSeconds(3.9);
        Assert.Empty(Speaker.Played);
        World.StepSeconds(0.2);
        Assert.Equal([BackgroundMusic.MainTrack], Speaker.Played);
        Speaker.Played.Clear();
    }

    private static float Volume => AudioPlayer.Instance.GetMusicVolume();

    [Theory]
    [InlineData(EventNames.CameraStatus, CameraStatus.StealPrepare, "StealBackgroundMusic.ogg")]
    [InlineData(EventNames.CameraStatus, CameraStatus.Help, "AttackBackgroundMusic.ogg")]
    [InlineData(EventNames.EnterDungeonBattle, null, "DungeonBackgroundMusic.ogg")]
    [InlineData(EventNames.EnterSmashEggs, null, "SmashEggsBackgroundMusic.ogg")]
    public void A_new_track_starts_at_the_bottom_of_the_dip(string what, object? argument, string track)
    {
        EventCenter.Invoke(what, argument);
        World.StepSeconds(0.7);
        Assert.Empty(Speaker.Played);
        StepUntil(() => Speaker.Played.Count > 0, mostSeconds: 0.15);
        Assert.InRange(Volume, 0, 0.05f);

        World.StepSeconds(1.6);
        Assert.Equal([track], Speaker.Played);
        Assert.Equal(Settings.music, Volume);
        Assert.Single(AudioPlayer.Instance.Node.AllBelow<AudioSource>(), source => source.IsPlaying);
    }

    [Fact]
    public void An_attack_plays_its_lead_in_whole_and_then_the_island_music_goes_on_where_it_was()
    {
        EventCenter.Invoke(EventNames.CameraStatus, CameraStatus.AttackPrepare);
        StepUntil(() => Speaker.Played.Count == 1, mostSeconds: 0.1);
        float start = Time.Now;
        StepUntil(() => Speaker.Played.Count == 2);
        Assert.Equal(AudioPlayer.Instance.GetAudioClipDuration(Speaker.Played[0]), Time.Now - start, 0.03f);

        EventCenter.Invoke(EventNames.CameraStatus, CameraStatus.Wheel);
        World.StepSeconds(1);
        Assert.Equal(["AttackBackgroundMusicPre.ogg", "AttackBackgroundMusic.ogg"], Speaker.Played);
        AudioSource music = Assert.Single(AudioPlayer.Instance.Node.AllBelow<AudioSource>(), source => source.IsPlaying);
        Assert.Equal(BackgroundMusic.MainTrack, music.Clip!.Name);
    }

    [Theory]
    [InlineData(CameraStatus.AttackPrepare, "AttackBackgroundMusic.ogg")]
    [InlineData(CameraStatus.StealPrepare, "StealBackgroundMusic.ogg")]
    public void Each_attack_and_raid_begins_with_another_quarter_of_its_music(CameraStatus round, string track)
    {
        var begins = new List<double>();
        for (int visit = 0; visit < 5; visit++)
        {
            Speaker.Played.Clear();
            EventCenter.Invoke(EventNames.CameraStatus, round);
            StepUntil(() => Speaker.Played.Contains(track));
            AudioSource music = Assert.Single(AudioPlayer.Instance.Node.AllBelow<AudioSource>(), source => source.IsPlaying);
            float length = music.Clip!.Length;

            // Without its loop the piece plays to its end, which tells where it began.
            music.Loop = false;
            double start = Time.ExactNow;
            StepUntil(() => !music.IsPlaying, mostSeconds: length + 1);
            begins.Add(Math.Round(1 - (Time.ExactNow - start) / length, 2));
            EventCenter.Invoke(EventNames.CameraStatus, CameraStatus.Wheel);
            World.StepSeconds(1);
        }

        Assert.Equal([0, 0.25, 0.5, 0.75, 0], begins);
    }

    [Theory]
    [InlineData(EventNames.CameraStatus, CameraStatus.Seabed)]
    [InlineData(EventNames.CameraStatus, CameraStatus.Build)]
    [InlineData(EventNames.ExitDungeonBattle, null)]
    public void The_same_track_goes_on_without_a_dip(string what, object? argument)
    {
        EventCenter.Invoke(what, argument);
        World.StepSeconds(1);
        Assert.Equal((0, Settings.music), (Speaker.Played.Count, Volume));
    }

    [Fact]
    public void Music_muted_during_a_change_stays_muted()
    {
        EventCenter.Invoke(EventNames.EnterSmashEggs);
        World.StepSeconds(0.3);
        Settings.musicOff = true;
        for (int frame = 0; frame < 120; frame++)
        {
            World.Step();
            Assert.Equal(0, Volume);
        }
    }
}
