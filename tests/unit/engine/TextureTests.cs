namespace Tidewarden.UnitTests;

public sealed class TextureTests : WorldTest
{
    [Fact]
    public void A_picture_carries_its_half_and_stays_a_picture()
    {
        byte[] whole = new Pixels(64, 32, [.. Enumerable.Repeat<byte>(255, 64 * 32 * 4)]).ToPng(), half = new Pixels(32, 16).ToPng();
        byte[] both = HalfPicture.Add(whole, half);

        Assert.Null(HalfPicture.Find(new FileBytes(whole)));
        (int start, int length) = HalfPicture.Find(new FileBytes(both))!.Value;
        Assert.Equal(half, new FileBytes(both).Read(start, length));
        Assert.Null(HalfPicture.Find(new FileBytes(both[..(start + length - 1)])));
        Assert.Equal(Pixels.Decode(whole)!.Bytes, Pixels.Decode(both)?.Bytes);
    }

    [Theory]
    [InlineData(2, 30, false)] // two of its pixels are one of the window's
    [InlineData(1, 0.2, false)] // it swells for a moment
    [InlineData(1, 0.5, true)]
    [InlineData(0.1f, 30, false)] // the even middle of a frame
    [InlineData(float.NaN, 30, false)]
    public void All_of_a_picture_is_wanted_while_it_is_shown_large(float density, double seconds, bool wanted)
    {
        var detail = new TextureDetail();
        double now = 100;
        for (double end = now + seconds; now <= end; now += 0.1) detail.See(density, now);

        Assert.Equal((wanted, false), (detail.IsWanted(now), detail.IsWanted(now + 30)));
    }
}
