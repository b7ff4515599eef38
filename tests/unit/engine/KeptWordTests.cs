namespace Tidewarden.UnitTests;

public sealed class KeptWordTests : WorldTest
{
    private readonly KeptWord _kept = new();

    [Fact]
    public void A_word_that_its_field_has_kept_is_received_once_also_when_the_focus_has_moved_on()
    {
        _kept.Keep("chào");
        _kept.Keep(""); // another field, in which nothing was composed yet
        Assert.Equal((true, false, true, false), (_kept.IsAwaited, _kept.Take("c"), _kept.Take("chào"), _kept.Take("chào")));
    }

    [Fact]
    public void What_is_typed_later_is_a_word_of_its_own()
    {
        Assert.False(_kept.Lapse());
        _kept.Keep("chào");
        World.StepSeconds(0.2);
        Assert.False(_kept.Lapse());
        World.StepSeconds(0.2);
        Assert.Equal((true, false, false), (_kept.Lapse(), _kept.Lapse(), _kept.Take("chào")));
    }
}
