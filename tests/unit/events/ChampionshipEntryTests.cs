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

    [Fact]
    public void Boxes_that_wait_after_a_watched_end_still_do_on_the_next_island()
    {
        SignIn("island 4 3 3 2 2 1", "guides-seen all", "activity start starComp 1d", "activity start starComp 2d", "championship score 1500", "advance 2879m");
        Play.Until(() => IslandChampionshipMgr.Instance.HasReward, () => "it does not end", 100);
        Assert.True(IslandChampionshipMgr.Instance.HasStageReward);
        ActivityCenterMgr.Instance.AskForDetails(); // as on a new island
        Play.Seconds(5);
        Assert.True(IslandChampionshipMgr.Instance.HasStageReward);
    }
}
