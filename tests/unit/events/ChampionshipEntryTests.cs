using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class ChampionshipEntryTests : SignedInTest
{
    [Fact]
    public void The_spin_button_does_not_wait_for_a_slow_ranking()
    {
        SignIn("island 4 3 3 2 2 1", "set tili 60", "activity start starComp 4d");
        Server("delay 1 8s starComp/rankNew");
        Play.Spin("shield").ExpectLanding().ExpectWheelFree(6).ExpectEvent(EventNames.IslandChampionStatusChange);
        Play.Spin("shield").ExpectLanding().ExpectWheelFree(6);
    }
}
