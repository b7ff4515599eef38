namespace Tidewarden.UnitTests;

public sealed class AudioPlayerTests : WorldTest
{
    private const string Click = "UIClick.mp3";
    private const string Fanfare = "WheelGoldExcellent.mp3";

    private static AudioPlayer Player => AudioPlayer.Instance;

    [Fact]
    public void A_preloaded_clip_sounds_at_once_and_another_after_its_load()
    {
        Player.Preload();
        Assert.Equal([0, 1, 2], new[] { "", Click, Fanfare }.Select(AudioPlayer.Play));
        Assert.Equal([Click], Speaker.Played);
        Assert.False(Player.Pause(2));

        World.Step();
        Assert.Equal([Click, Fanfare], Speaker.Played);
    }

    [Fact]
    public void Every_way_of_ending_calls_back_once_and_loops_and_pauses_do_not_end()
    {
        var ended = new List<string>();
        int Start(string label, AudioParms parms) => Player.Play(parms, _ => ended.Add(label));

        Start("finished", new AudioParms(Click));
        Start("missing", new AudioParms("Nothing.mp3").Delay(60));
        Player.Stop(Start("stopped loading", new AudioParms(Fanfare)));
        int waiting = Start("stopped waiting", new AudioParms(Fanfare).Delay(1));
        int looping = Start("looping", new AudioParms(Click).Loop());
        int paused = Start("paused", new AudioParms(Click));
        World.Step();
        Player.Stop(waiting);
        Assert.True(Player.Pause(paused));
        World.StepSeconds(5);

        Assert.Equal(["stopped loading", "missing", "stopped waiting", "finished"], ended);
        Assert.DoesNotContain(Fanfare, Speaker.Played);
        Assert.True(Player.IsPlaying(looping) && Player.UnPause(paused) && Player.IsPlaying(paused));
    }

    [Fact]
    public void A_callback_may_stop_its_own_playback_or_throw()
    {
        int calls = 0, id = 0;
        Player.Preload();
        id = Player.Play(new AudioParms(Click).Loop(), _ =>
        {
            calls++;
            Player.Stop(id);
            throw new InvalidOperationException();
        });
        Player.Stop(id);

        Assert.Equal(1, calls);
        Assert.Single(TakeErrors());
        Assert.DoesNotContain(Player.Node.AllBelow<AudioSource>(), source => source.IsPlaying);
    }

    [Fact]
    public void Twenty_stopped_clips_and_eight_idle_sources_are_kept()
    {
        Archive archive = Archive.Open(ContentFolders.PackedArchive("lz4_audios"))!;
        string[] names = [.. archive.Names.Select(name => Path.GetFileName(name)).Where(name => name[0] is 'S' or 'W').Take(22)];
        int[] ids = [.. names.Select(name => Player.Play(new AudioParms(name).Loop()))];
        foreach (int id in ids)
        {
            World.Step();
            Player.Stop(id);
        }
        World.Step();
        Assert.Equal(8, Player.Node.AllBelow<AudioSource>().Count);

        Player.Play(new AudioParms(names[0]).Loop());
        World.StepSeconds(3);
        Assert.Equal([names[1]], names.Where(name => !Player.IsLoaded(name)));
    }

    [Fact]
    public void Coming_back_to_the_main_scene_spares_the_island_music_and_the_preloaded_clips()
    {
        Player.Preload();
        int music = PlayMusic();
        int fanfare = AudioPlayer.Play(Fanfare);
        World.Step();
        Player.StopAll();
        Player.UnloadAll();

        Assert.Equal((true, false), (Player.IsPlaying(music), Player.IsPlaying(fanfare)));
        Assert.Equal((true, false), (Player.IsLoaded(Click), Player.IsLoaded(Fanfare)));
    }

    [Fact]
    public void A_sound_without_cover_waits_for_its_own_end()
    {
        Player.Preload();
        Player.PlayWithoutCover(Click);
        Player.PlayWithoutCover(Click);
        World.StepSeconds(0.5);
        Player.PlayWithoutCover(Click);
        Assert.Equal([Click, Click], Speaker.Played);
    }

    [Fact]
    public void The_settings_reach_only_their_kind_and_muting_keeps_the_volume()
    {
        PlayMusic();
        World.Step();
        Settings.music = 0.5f;
        Settings.music = 0;
        Settings.sound = 7;
        Assert.Equal((0.5f, 1f), (Player.GetMusicVolume(), Settings.sound));

        Settings.musicOff = true;
        Assert.Equal(0, Player.GetMusicVolume());
        Settings.musicOff = false;
        Assert.Equal(0.5f, Player.GetMusicVolume());
    }

    [Fact]
    public void A_guide_voice_lowers_the_music_until_its_node_is_hidden()
    {
        PlayMusic();
        World.Step();
        Node guide = Make("""<AniAudioReceiver stopOnDisable="true"/>""");
        guide.Get<AniAudioReceiver>()!.PlayGuideAudio(Fanfare);
        World.StepSeconds(0.25);
        Assert.Equal(0.24f, Player.GetMusicVolume(), 0.001f);

        guide.SetActive(false);
        World.StepSeconds(0.25);
        Assert.Equal(0.8f, Player.GetMusicVolume(), 0.001f);
    }

    [Fact]
    public void A_shown_node_sounds_only_during_play_and_only_while_shown()
    {
        Player.Preload();
        Node node = Make($"""<PlayAudioOnAwake audioName="{Click}" loop="true"/>""");
        Assert.Empty(Speaker.Played);

        Global.gameStatus = GameStatus.Playing;
        node.SetActive(false);
        node.SetActive(true);
        World.StepSeconds(2);
        Assert.True(Player.IsPlaying(1));
        node.SetActive(false);
        Assert.False(Player.IsPlaying(1));
    }

    [Theory]
    [InlineData(true, "UIClick.mp3 UIClickOn.mp3 UIClick.mp3")]
    [InlineData(false, "")]
    public void A_button_sounds_under_the_finger_and_always_tells_of_the_press(bool playAudio, string heard)
    {
        Player.Preload();
        int presses = 0;
        new Listeners().On(EventNames.OnButtonClick, () => presses++);
        UIClickAudio click = Make($"""<UIClickAudio playAudio="{(playAudio ? "true" : "false")}"/>""").Get<UIClickAudio>()!;

        Action<PointerEvent>[] gesture =
            [click.OnPointerEnter, click.OnPointerDown, click.OnPointerExit, click.OnPointerEnter, click.OnPointerUp, click.OnPointerExit];
        foreach (Action<PointerEvent> step in gesture) step(null!);
        Assert.Equal((heard, 1), (string.Join(' ', Speaker.Played), presses));
    }

    [Fact]
    public void A_button_animator_runs_only_from_a_press_until_it_has_settled()
    {
        var node = new Node("Button", active: false) { LocalScale = new Vector3(2) };
        node.Add<Button>().Transition = Transition.None;
        Animator animator = node.Add<Animator>();
        animator.Graph = AnimatorGraph.Parse("kit/Button", """
            state Normal
            state Pressed
              . scale 0=1 0.2=0.9
            Normal -> Pressed on Pressed
            Pressed -> Normal at end
            """);
        UIClickAudio click = node.Add<UIClickAudio>();
        node.SetActive(true);
        World.Step();
        Assert.False(animator.Enabled);

        click.OnPointerDown(null!);
        World.StepFrames(3);
        click.OnPointerUp(null!);
        World.Step();
        Assert.True(animator.Enabled && node.LocalScale.X != 2);
        World.StepSeconds(0.5);
        Assert.Equal((false, new Vector3(2)), (animator.Enabled, node.LocalScale));
    }

    private static int PlayMusic() => Player.Play(new AudioParms(BackgroundMusic.MainTrack).Type(AudioType.Music).Loop());

    private static Node Make(string component) =>
        Template.Parse("Sample", $"<template>{component}</template>", Archives.Source).Instantiate();
}
