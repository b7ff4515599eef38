using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class DungeonCannonTests : SignedInTest
{
    [Fact]
    public void A_cannon_that_is_held_before_its_last_shell_has_landed_aims_as_soon_as_it_can()
    {
        SignIn("island 9 3 3 2 3 1", "unlock all", "guides-seen all", "befriend 8", "activity start dungeon 5d");
        Play.CloseGreetings().ToCove().Click("Bottom/Summon").Click("LargeBtn").ExpectBattle().Aim("before").Seconds(0.3).Press("Cannon/Touch");
        DungeonAttackController cannon = World.Find<DungeonAttackController>()!;
        Assert.Equal((true, false), (cannon.OnShoot, cannon.OnHandle));
        Play.Until(() => cannon.OnHandle, () => "it does not aim", 5);
    }
}
