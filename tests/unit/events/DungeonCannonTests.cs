using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class DungeonCannonTests : SignedInTest
{
    public DungeonCannonTests()
    {
        SignIn("island 9 3 3 2 3 1", "unlock all", "guides-seen all", "befriend 8", "activity start dungeon 5d");
        Play.CloseGreetings().ToCove().Click("Bottom/Summon").Click("LargeBtn").ExpectBattle();
    }

    [Fact]
    public void A_cannon_that_is_held_before_its_last_shell_has_landed_aims_as_soon_as_it_can()
    {
        Play.Aim("before").Seconds(0.3).Press("Cannon/Touch");
        DungeonAttackController cannon = World.Find<DungeonAttackController>()!;
        Assert.Equal((true, false), (cannon.OnShoot, cannon.OnHandle));
        Play.Until(() => cannon.OnHandle, () => "it does not aim", 5);
    }

    [Theory]
    [InlineData(0.4)]
    [InlineData(0.2)]
    public void Every_hold_of_a_quick_hand_fires(double held)
    {
        int shells = DungeonMgr.Instance.Data!.shellNum;
        for (int hold = 0; hold < 3; hold++) Play.PressAt(322, 230).Seconds(held).Release().Seconds(0.2);
        Play.ExpectBattle().Seconds(1);
        Assert.Equal(shells - 3, DungeonMgr.Instance.Data.shellNum);
    }
}
