using SkiaSharp;

namespace Tidewarden.UnitTests;

public sealed class ImageTests : WorldTest
{
    [Theory]
    [InlineData(ImageMode.Sliced, FillFrom.Left, 1, 104 * 104)] // with the bleed all round
    [InlineData(ImageMode.Sliced, FillFrom.Left, 0.25f, 27 * 104)]
    [InlineData(ImageMode.Tiled, FillFrom.Top, 0.5f, 104 * 52)]
    [InlineData(ImageMode.Stretched, FillFrom.Clockwise, 0.375f, 125 * 125 * 0.375f)]
    [InlineData(ImageMode.Stretched, FillFrom.CounterClockwise, 0, 0)]
    public void The_quads_cover_what_the_fill_says(ImageMode mode, FillFrom from, float fill, float area)
    {
        var sprite = new Sprite(Texture.Empty(20, 20), border: new Edges(6), bleed: new Edges(2));
        Image image = new Node("Image").Add<Image>(image =>
        {
            image.Sprite = sprite;
            image.Mode = mode;
            image.FillFrom = from;
            image.Fill = fill;
        });

        float covered = 0;
        for (Span<QuadCorner> c = image.Mesh.Corners; c.Length > 0; c = c[4..])
            covered += Vector3.Cross(c[2].Position - c[0].Position, c[3].Position - c[1].Position).Length() / 2;
        Assert.Equal(area, covered, 0.5);
    }

    [Fact]
    public void A_picture_that_is_cut_short_or_none_is_refused()
    {
        byte[] noise = new byte[64 * 64 * 4];
        new Random(1).NextBytes(noise);
        byte[] file = new Pixels(64, 64, noise).ToPng();
        Assert.Equal(64, Texture.Decode(file)?.Width);
        Assert.Null(Texture.Decode(file[..(file.Length / 2)]));
        Assert.Null(Texture.Decode("<html>"u8.ToArray()));
        Assert.Null(Texture.Decode([]));
    }

    [Theory]
    [InlineData(SKEncodedImageFormat.Png)]
    [InlineData(SKEncodedImageFormat.Jpeg)]
    [InlineData(SKEncodedImageFormat.Webp)]
    public void Every_format_of_a_download_keeps_its_size_and_its_colours(SKEncodedImageFormat format)
    {
        using var bitmap = new SKBitmap(24, 16);
        bitmap.Erase(new SKColor(200, 100, 30));
        using SKData file = bitmap.Encode(format, 95);
        Texture texture = Texture.Decode(file.ToArray())!;
        Assert.Equal(new Vector2(24, 16), new Sprite(texture).Size);
        Assert.All(texture.ReadPixels()!.Bytes.Zip([200, 100, 30, 255]), pair => Assert.InRange(pair.First - pair.Second, -4, 4));
    }
}
