using System.Collections;
using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class RoundPetTests : WheelTest
{
    private readonly List<string> _statistics = [];

    public RoundPetTests() => new Listeners().On<string>(EventNames.ActivityStatistic, _statistics.Add);

    [Theory]
    [InlineData("fire", "damage", PetID.shark, "AttackShark", "damaged")]
    [InlineData("fire", "shield", PetID.electricEel, "AttackElectricEel", "building")] // it goes through
    [InlineData("fire", "mini", PetID.electricEel, "AttackElectricEel", "mini shield blocked")]
    [InlineData("steal", "damage", PetID.octopus, "StealOctopus", "cash king")]
    [InlineData("steal", "damage", PetID.goldFish, "StealGoldFish", "cash king")]
    public void A_round_with_a_pet_is_played_to_its_end(string round, string outcome, int pet, string statistic, string result)
    {
        foreach (string command in (string[])["next-target " + outcome, "king-at 0", "delay 1 1s userweapon/"]) Server(command);
        PetMgr.Instance.Pets[pet] = new PetData(new pb.PetItem());
        (round == "fire" ? PetMgr.Instance.AttackShows : PetMgr.Instance.StealShows).Add(pet);
        Play.Spin(round).Expect("UI_SkillPet").Pick(1);

        // Only now, since the server would refuse a pet that the player has not got.
        var figure = new Node("Pet");
        (UISkillSelector.UsingId, UISkillSelector.PetModel) = (pet, pet == PetID.goldFish ? figure.Add<TestGoldFish>() : figure.Add<TestOctopus>());

        Play.ExpectText("ConfirmPanel", result, 30).ExpectRoundOver().ExpectWheelFree().ExpectLedger();
        Assert.Contains(statistic, _statistics);
        Assert.Equal((0, true), (UISkillSelector.UsingId, figure.IsDestroyed));
    }

    [Fact]
    public void The_selector_shows_the_card_of_a_pet_that_cannot_help_and_goes_with_the_choice()
    {
        Play.AllowError("Pet.");
        PetMgr.Instance.Pets[PetID.shark] = new PetData(new pb.PetItem()) { IsOwn = true, Mp = 1, MpMax = 4 };
        PetMgr.Instance.AttackShows.AddRange([PetID.shark, PetID.electricEel]);

        Play.Spin("fire").ExpectChoice().Click("UI_SkillSelector/UI_SkillPet[0]").ExpectText("UI_SkillSelector/UseHeart", "1/4");
        Play.Click("Detail/Close").ExpectNo("UI_SkillSelector/Detail").Click("UI_SkillSelector/UI_SkillPet[1]").Expect("UI_SkillSelector/Locked");
        Play.Click("Detail/Close").PlayRound().ExpectNo("UI_SkillSelector", 0).ExpectLedger();

        Assert.Contains("AttackNoPet", _statistics);
    }

    [Fact]
    public void The_guide_points_at_a_shark_that_is_ready_and_only_once()
    {
        Server($"guides-unseen {(int)GuideID.AttackFriend}");
        Play.LogOut().SignIn();
        PetMgr.Instance.Pets[PetID.shark] = new PetData(new pb.PetItem()) { IsOwn = true, CanUseSkill = true };
        PetMgr.Instance.AttackShows.Add(PetID.shark);

        // The shark's shell comes with the pets.
        Play.AllowError("sync_pet6").AllowError("sharkShell").Spin("fire").FollowFinger(GuideTargetID.SelectSharkSkill).ExpectNoGuide();
        Assert.False(UISkillSelector.Active);

        Play.PlayRound().Spin("fire").ExpectChoice().Seconds(2).ExpectNoGuide(limit: 0);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)] // the finger is on the shark by then
    public void The_first_tap_on_a_building_ends_the_sharks_guide_and_fires(double seconds)
    {
        Server($"guides-unseen {(int)GuideID.AttackFriend}");
        Play.LogOut().SignIn();
        PetMgr.Instance.Pets[PetID.shark] = new PetData(new pb.PetItem()) { IsOwn = true, CanUseSkill = true };
        PetMgr.Instance.AttackShows.Add(PetID.shark);
        Play.Spin("fire").ExpectChoice().Seconds(seconds);
        Assert.True(GuideMgr.Instance.IsGuideing);

        Play.Press(AttackSteps.Marks.First().Name).Seconds(0.1).Release().ExpectNoGuide().ExpectRoundOver(30).ExpectLedger();
    }

    [Theory]
    [InlineData("fire", "Inner/Close")]
    [InlineData("fire", "Inner/Buy")]
    [InlineData("steal", "Inner/Buy")]
    public void The_choice_comes_back_after_the_heart_shop(string round, string button)
    {
        int pet = round == "fire" ? PetID.shark : PetID.goldFish;
        PetMgr.Instance.Pets[pet] = new PetData(new pb.PetItem()) { IsOwn = true, Mp = 1, MpMax = 4 };
        (round == "fire" ? PetMgr.Instance.AttackShows : PetMgr.Instance.StealShows).Add(pet);
        Play.AllowError("Pet.").Spin(round).ExpectChoice().Click("UI_SkillSelector/UI_SkillPet[0]").Click("UseHeart/Feed").Expect("QuickBuyProp");
        Assert.Empty(AttackSteps.Marks);

        Play.Click(button);
        if (button == "Inner/Buy") Play.Claim();

        Play.ExpectChoice().Expect("UI_SkillPet").PlayRound().ExpectWheelFree().ExpectLedger();
    }

    private static IEnumerator TakeSteps(Action[] steps)
    {
        foreach (Action step in steps)
        {
            yield return Wait.Seconds(0.2f);
            step();
        }
    }

    /// <summary>It stands in for the attack's pets too.</summary>
    private sealed class TestOctopus : Octopus
    {
        public override IEnumerator UseSkill(Hashtable? ht, Action[] actNodeCallback) => TakeSteps(actNodeCallback);

        public override IEnumerator ShowTime() => TakeSteps([]);

        public override IEnumerator OnSelected() => TakeSteps([]);
    }

    private sealed class TestGoldFish : GoldFish
    {
        public override IEnumerator UseSkill(Hashtable? ht, Action[] actNodeCallback) => TakeSteps(actNodeCallback);

        public override IEnumerator ShowTime() => TakeSteps([]);

        public override IEnumerator DripCoins() => TakeSteps([]);

        public override void Move2StealTargetPos() => Node.Position = default;
    }
}
