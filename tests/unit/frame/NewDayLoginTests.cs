using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class NewDayLoginTests : SignedInTest
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_first_quiet_minute_after_midnight_brings_what_has_begun(bool isLeftOnTheIsland)
    {
        SignIn("island 2 1 1 1 1 1", "guides-seen all");
        Play.Seconds(10).CloseGreetings();
        Server("activity start pic 2d");
        if (isLeftOnTheIsland) Play.ToBuildPage();
        PassMidnight();

        // Who is busy stays: with a press now and then, or with a window.
        for (int i = 0; i < 3; i++) Play.Seconds(40).ClickAt(500, 848);
        Assert.Equal(0, Raised(EventNames.Logout));
        Assert.False(ActivityCenterMgr.Instance.HasActivity(ActivityName.Pic));

        Play.Until(() => Raised(EventNames.Logout) == 1, () => $"{UIManager.Instance.CurrentWinId} is open. {TaskManager.Instance.GetKeyStatusText()}"
            + $"Quiet: {TaskPredicate.IsQuiet()}", isLeftOnTheIsland ? 1_805 : 65);
        Play.Seconds(5).ExpectView("Wheel").CloseGreetings();
        Assert.True(ActivityCenterMgr.Instance.HasActivity(ActivityName.Pic));
    }

    private void PassMidnight()
    {
        Server("next-day");
        new Scenario("midnight", ["console @newday"]).Run(Play);
    }
}
