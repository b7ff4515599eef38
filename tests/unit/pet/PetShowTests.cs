using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class PetShowTests : SignedInTest
{
    [Fact]
    public void The_bar_fills_once_for_each_level_with_the_costs_between_in_whole_tens()
    {
        SignIn();
        foreach ((int level, int exp, int cost, string fills) in new[]
        {
            (3, 80, 100, "50-80/100"), (4, 0, 145, "50-100/100 0-0/145"),
            (5, 20, 140, "50-100/100 0-120/120 0-20/140"), (5, 20, 195, "50-100/100 0-140/140 0-20/195"),
        })
        {
            Assert.Equal(fills, string.Join(' ',
                UIPetGainExp.FillsOf(Pet(3, 50, 100), Pet(level, exp, cost)).Select(fill => $"{fill.From}-{fill.To}/{fill.Cost}")));
        }

        static PetData Pet(int level, int exp, int cost) => new(new pb.PetItem { Id = 1, Lv = level, Exp = exp, UpExp = cost });
    }

    [Fact]
    public void A_new_level_bursts_out_of_the_wheel_before_its_window_opens()
    {
        SignIn("unlock all", "guides-seen all", "pet octopus");
        Play.LoadPets();
        PetMgr.Instance.GainExpTask(
            new PetData(new pb.PetItem { Id = PetID.octopus, IsPet = true, Lv = 2, PetMaxLv = 30, Exp = 5, UpExp = 160, MaxMP = 110 }), 0);
        Play.ExpectSound("WheelReward").Seconds(1).ExpectNo("UIPetGainExp", limit: 0).ExpectWindow(WinID.UIPetGainExp);
    }

    [Fact]
    public void Every_pet_ends_its_entrance_at_rest_and_a_turned_one_goes_back_the_short_way()
    {
        SignIn();
        for (int id = PetID.goldFish; id <= PetID.shark; id++)
        {
            Routine drawn = CoroutineProxy.Start(PetCameraController.Instance.DrawPet(id, Vector3.Zero, 60));
            Play.Until(() => drawn.IsDone, () => "the pet is not drawn");
            PetModel pet = PetCameraController.Instance.Node.AllBelow<PetModel>().Single(model => model.id == id);
            Vector3 place = pet.Node.LocalPosition;
            Vector3 nose = Nose(pet);

            Tell(id, "show", true);
            Assert.NotEqual(place, pet.Node.LocalPosition);
            Play.Until(() => pet.IsPlayingHappy, () => "it does not cheer").Seconds(4);
            Tell(id, "pointerDown", true);
            Tell(id, "rotate", 300f);
            Play.Seconds(0.3);
            Assert.True(Vector3.Distance(nose, Nose(pet)) > 1);
            Tell(id, "pointerUp", true);
            Play.Seconds(0.2);
            Assert.True(Vector3.Distance(nose, Nose(pet)) < 0.02f, $"pet {id} is not at rest");
            Tell(id, "pointerDown", true);
            Tell(id, "pointerUp", true);
            Play.Until(() => pet.IsPlayingHappy, () => "it does not cheer at a tap").Seconds(4);
            Tell(id, "pointerDown", true);
            Tell(id, "rotate", 170f);
            Tell(id, "pointerUp", true);
            Play.Seconds(0.1);
            Tell(id, "pointerDown", true); // on its way back, and as it cheers
            Tell(id, "pointerUp", true);
            Play.Seconds(0.5);
            Assert.True(Vector3.Distance(nose, Nose(pet)) < 0.02f, $"pet {id} stays turned after quick swipes");
        }

        static Vector3 Nose(PetModel pet) => pet.Node.ToWorld(-Vector3.UnitZ);

        static void Tell(int id, string key, object value) => EventCenter.Invoke(EventNames.PetRawImg, Utils.Hash("id", id, key, value));
    }
}
