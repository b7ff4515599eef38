using pb;
using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class PetMgrTests : SignedInTest
{
    private static PetMgr Pets => PetMgr.Instance;

    [Fact]
    public void Mana_rises_by_the_clock_while_the_pet_is_carried()
    {
        SignIn("pet-mana octopus 10");
        var pet = new PetData(new PetItem { Id = 1, Mp = 2, MaxMP = 5, Time = 100, RecoverTime = 600 });
        Pets.SetCarryStatus(PetID.octopus, PetStatus.carry1);
        SendSockets();
        foreach ((int seconds, int mana) in new[] { (95, 2), (5, 3), (595, 3), (5, 4), (600, 5), (100, 5) })
        {
            ((SteppedClock)Clock.Provider).Advance(seconds);
            Assert.Equal(mana, pet.Mp);
        }

        Server("pet eel");
        Pets.SetCarryStatus(PetID.electricEel, PetStatus.carry1);
        SendSockets();
        ((SteppedClock)Clock.Provider).Advance(1000);
        Assert.Equal(14, Pets.GetData(PetID.octopus).Mp);
        Play.LoadPets();
        Assert.Equal(14, Pets.GetData(PetID.octopus).Mp);
    }

    [Fact]
    public void A_failing_list_is_asked_for_eight_times_with_growing_gaps()
    {
        SignIn();
        Server($"refuse 20 {(int)ZALT_ERR.EPetNotExist} gateway/");
        Play.AllowError("gateway/rpc");
        Pets.LoadDatas();
        foreach (double gap in (double[])[2, 3, 4.5, 6.75, 10.125, 15.1875, 22.78125])
        {
            Play.Until(() => !Pets.IsLoading, () => "an answer");
            double since = Time.ExactNow;
            Play.Until(() => Pets.IsLoading, () => "another request", limit: 25);
            Assert.Equal(gap, Time.ExactNow - since, 0.1);
        }

        Play.Until(() => !Pets.IsLoading, () => "an answer");
        for (int frame = 0; frame < 40 * Time.FrameRate; frame++)
        {
            Play.Frames(1);
            Assert.False(Pets.IsLoading);
        }
    }

    [Fact]
    public void The_stars_of_a_defence_count_once()
    {
        SignIn("island 2 3 3 3 3 3", "pet-level turtle 1 90", "next-defence turtle");
        long stars = Global.userData.Star.Value;
        Server("rival attack");
        Play.ClosePetGain().Claim().ExpectPets();
        Assert.Equal(2, Pets.GetData(PetID.turtle).Level);
        Assert.Equal(0, Pets.GetData(PetID.turtle).Mp);
        Assert.Equal(stars + 1, Global.userData.Star.Value);
    }

    [Fact]
    public void What_a_pet_has_learnt_while_nothing_could_be_shown_comes_in_one_window()
    {
        SignIn("island 2 3 3 3 3 3", "unlock pet");
        long stars = Global.userData.Star.Value;
        Play.ClickPet().ExpectWindow(WinID.UIPet).ExpectInput();
        for (int level = 1; level <= 3; level++)
        {
            foreach (string command in (string[])[$"pet-level turtle {level} 99999", "pet-mana turtle 99999", "next-defence turtle", "rival attack"])
                Server(command);
            Play.Seconds(1);
        }

        Play.Key(Key.Escape).ClosePetGain().Claim();
        for (int i = 0; i < 20; i++)
        {
            UIInform.HideLast(); // each attack has its own
            Play.Seconds(0.5);
            Assert.False(UIManager.Instance.IsWinOpened(WinID.UIPetGainExp));
        }

        Play.ExpectPets();
        Assert.Equal((4, stars + 3), (Pets.GetData(PetID.turtle).Level, Global.userData.Star.Value));
    }

    [Fact]
    public void A_pet_that_has_eaten_since_its_defence_keeps_what_it_has_grown()
    {
        SignIn("island 2 3 3 3 3 3", "unlock pet", "pet-level turtle 1 90", "next-defence turtle", "set petExp 500");
        Play.ClickPet().ExpectWindow(WinID.UIPet).ExpectInput(); // the defence's show waits for the wheel
        Server("rival attack");
        Play.Seconds(2);
        Assert.Equal(0, Pets.GetData(PetID.turtle).Mp);
        bool hasEaten = false;
        Pets.Feed(PetID.turtle, PetFeedType.exp, (eaten, _) => hasEaten = eaten);
        Play.Until(() => hasEaten, () => "it has not eaten");
        int level = Pets.GetData(PetID.turtle).Level;
        Assert.True(level > 2);
        Play.Key(Key.Escape).ExpectView("Wheel").Notice("Blocked!").Claim().Seconds(2);
        Assert.Equal(level, Pets.GetData(PetID.turtle).Level);
    }

    [Fact]
    public void What_the_starfish_did_while_the_player_was_away_is_shown_at_the_login()
    {
        SignIn("island 2 3 3 3 3 3", "pet-level starfish 1 90");
        Play.LogOut().Seconds(1);
        foreach (string command in (string[])["advance 10m", "set shield 0", "next-defence starfish", "rival attack"])
            Server(command);
        long stars = long.Parse(Server("get star"));
        Play.SignIn().Seconds(1);
        Assert.Equal(stars, Global.userData.Star.Value); // the new stars stay on the counter until the show begins, which can take a whole visit
        Play.ExpectSound("PetStarFishRepair").ClosePetGain().Claim().Seconds(3).ExpectPets();
        Assert.Equal((2, stars), (Pets.GetData(PetID.starFish).Level, Global.userData.Star.Value));
        Assert.All(Enumerable.Range(0, 5), slot => Assert.True(Global.selfIsland!.GetBuilding(slot)!.Active));
    }

    [Fact]
    public void A_repair_by_push_and_one_by_feeding_leave_the_island_whole_and_the_stars_right()
    {
        SignIn("island 2 3 3 3 3 3", "set shield 0", "pet starfish", "next-defence starfish");
        Server("rival attack");
        Play.ExpectSound("PetStarFishRepair").ClosePetGain().Seconds(6).ExpectPets();

        Server("damage 2");
        Server("pet-mana starfish 60");
        List<PetRecoveryBuild>? mended = null;
        Play.Seconds(6).LoadPets();
        long shown = Global.userData.Star.Value;
        long kept = long.Parse(Server("get star"));
        Pets.Feed(PetID.starFish, PetFeedType.freeMp, (_, builds) => mended = (List<PetRecoveryBuild>)builds!);
        Play.Until(() => mended is not null, () => "the meal's answer");
        CoroutineProxy.Start(Pets.RepairSelfIsland(mended!));
        Play.Seconds(6).ExpectIsland(2, "3,3,3,3,3");
        Assert.Equal((shown + 1, kept + 1), (Global.userData.Star.Value, long.Parse(Server("get star"))));
    }

    [Fact]
    public void A_pet_that_cannot_grow_keeps_its_new_mana_and_its_mark_without_a_window()
    {
        SignIn("pet-level eel 30", "pet-mana eel 999");
        Pets.GetData(PetID.electricEel).HasNewTag = true;
        CoroutineProxy.Start(Pets.GainExp(new PetData(new PetItem { Id = PetID.electricEel, Mp = 290, MaxMP = 390, Time = 100 }), 0));
        Assert.Equal((290, true), (Pets.GetData(PetID.electricEel).Mp, Pets.IsShowActPetRedPoint()));
    }

    [Fact]
    public void A_guard_that_cannot_grow_defends_without_a_window()
    {
        SignIn("island 2 3 3 3 3 3", "pet-level turtle 30", "pet-mana turtle 999", "next-defence turtle");
        int mana = Pets.GetData(PetID.turtle).Mp;
        Assert.Equal("yes", Server("rival attack"));
        for (int i = 0; i < 20; i++)
        {
            UIInform.HideLast();
            Play.Seconds(0.5);
            Assert.False(UIManager.Instance.IsWinOpened(WinID.UIPetGainExp));
        }

        Play.ExpectPets();
        Assert.InRange(Pets.GetData(PetID.turtle).Mp, 0, mana - 1);
    }

    [Fact]
    public void Sockets_whose_request_got_no_answer_are_sent_again()
    {
        SignIn("pet eel");
        Play.AllowError("gateway/rpc");
        Server("hide 9 gateway/");
        Pets.SetCarryStatus(PetID.electricEel, PetStatus.carry0);
        SendSockets();
        Server("mend");
        Play.LoadPets().Seconds(1).LogOut().SignIn().LoadPets();

        Assert.True(Pets.IsCarried(PetID.electricEel));
    }

    protected override void SignIn(params string[] commands)
    {
        base.SignIn(commands);
        Play.Until(() => Pets.CheckID(PetID.octopus), () => "the list of pets");
    }

    private void SendSockets()
    {
        Pets.RequestStatusChange();
        Play.Until(() => !Pets.IsCarring, () => "the sockets' answer");
    }
}
