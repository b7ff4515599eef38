using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class EggEndTests : SignedInTest
{
    [Fact]
    public void The_hen_packs_up_in_the_events_last_seconds_also_for_whoever_hurries_the_wheel()
    {
        SignIn("island 4 3 3 3 3 3", "unlock all", "guides-seen all", "activity start guess 90s", "egg-level 6");
        Play.CloseGreetings().Click("TopLeft/guess/Icon").Expect("Level/Now");
        ActivityData eggs = ActivityCenterMgr.Instance.GetActDataByID(ActivityName.SmashEggs);
        Play.Until(() =>
        {
            Time.Hurry();
            return TopTip.Pending.Any(static tip => tip.message.Contains("packing up"));
        }, () => "she never says so", 120);
        Assert.InRange(eggs.LeftSecond, 1, 10);
    }
}
