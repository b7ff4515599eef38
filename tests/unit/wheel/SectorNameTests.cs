namespace Tidewarden.UnitTests;

/// <summary>Lists that say what each sector brings use the names that the wheel shows.</summary>
public sealed class SectorNameTests : SignedInTest
{
    [Theory]
    [InlineData("IslandChampionshipSocialTip")]
    [InlineData("UIPassEventIntroduce")]
    public void The_sector_of_help_is_named_after_the_event_that_has_it(string window)
    {
        SignIn("island 6", "unlock all", "guides-seen all", "activity start starComp 1d", "activity start passMedal 1d",
            "activity start wheelEvent 40s", "wheel-event kind 5");
        Do($"close-greetings; open {window}; expect-text {window} \"Wheel challenge\"; close {window}; wait 45");
        Do($"open {window}; expect-text {window} Championship; close {window}");
    }
}
