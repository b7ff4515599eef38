using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class ScratchBoothTests : SignedInTest
{
    [Fact]
    public void Cards_that_tickets_have_brought_lie_in_the_booth_beside_the_one_that_was_there()
    {
        SignIn("island 4 3 3 3 3 3", "unlock all", "guides-seen all", "activity start scratchCard 5d", "set tili 100", "jackpot money 100");
        Server("tickets 149");
        Play.Spin("destiny").ExpectWheelFree().Jump(JumpType.ScratchCard).Expect("UIScratchCard/Fields");
        Assert.Equal(2, Global.userData.ScratchCard.ValueInt);
    }
}
