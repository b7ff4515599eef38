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

    [Fact]
    public void A_spin_counts_once_also_when_the_board_comes_up_to_date_during_it()
    {
        SignIn("island 4 3 3 2 2 1", "set tili 60", "activity start starComp 4d");
        Play.Spin("shield").ExpectLanding().ExpectWheelFree(6).Minimise(898);
        Play.Spin("shield").ExpectLanding().ExpectWheelFree(6);
        Assert.Equal(4, IslandChampionshipMgr.Instance.Data.SelfRankData.actScore);
    }
}
