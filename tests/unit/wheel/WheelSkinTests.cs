using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class WheelSkinTests : SignedInTest
{
    [Fact]
    public void A_worn_skin_is_put_on_also_when_its_table_comes_after_the_wheel()
    {
        SignIn("island 6", "unlock all", "guides-seen all", "skin 1", "delay 1 6s cdn/config/SkinManage-");
        Assert.Equal(0, Raised(EventNames.OnSkinConfigBack));
        CoroutineProxy.Start(Wheel.Instance!.ChangeSkin());
        Play.ExpectNo("Decoration/Left", limit: 0).Expect("Decoration/Left").ExpectInput();
    }
}
