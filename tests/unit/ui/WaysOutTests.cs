using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>Windows that a refused request, or a press that leads nowhere, must not keep on the screen.</summary>
public sealed class WaysOutTests : SignedInTest
{
    [Fact]
    public void A_gift_that_an_unheard_answer_has_paid_closes_its_window_and_is_counted()
    {
        Server("system-reward money 500");
        Play.AllowError("100028").SignIn().ExpectWindow(WinID.UIBackReward);
        Server("grant money 700"); // the answer that was lost
        Server("refuse 1 100028 reward/action");
        Play.Click("UI_BackReward/Collect").ExpectWindow(MainScreen).ExpectCounters();
    }

    [Fact]
    public void The_championships_reward_lets_the_player_go_after_some_failures_at_every_opening()
    {
        SignIn("activity start starComp 1d");
        Play.AllowError("starComp");
        for (int opening = 0; opening < 2; opening++)
        {
            Play.Open(WinID.IslandChampionRewardPanel);
            Server("refuse 9 100018 starComp/reward");
            for (int press = 0; press < 4; press++) Play.Click("IslandChampionRewardPanel/Claim").Seconds(1);
            Play.ExpectWindow(MainScreen);
            Server("mend");
        }
    }

    [Fact]
    public void A_friends_card_that_names_no_way_to_the_chat_has_one()
    {
        SignIn("befriend 1");
        Play.ExpectOnline();
        var friend = new UserHeadInfo(FriendMgr.Instance.GetFriendListByType(FriendType.Search)[0].BaseData);
        var card = new UserInfoShow(friend, new CheckIslandInfo(null, null), null, UserCardScene.None, "");
        Play.Open(WinID.UIUserInfoShow, card).Click("UI_UserInfoShow/Chat").ExpectEvent(EventNames.OpenPrivateChat);
    }
}
