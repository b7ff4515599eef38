using System.Runtime.InteropServices;

namespace Tidewarden.UnitTests;

public sealed class MipChainTests
{
    [Fact]
    public unsafe void Each_level_is_the_mean_of_the_one_before_also_when_a_side_is_down_to_one_pixel()
    {
        byte[] reds = [0, 100, 255, 255, 7, 20, 40, 255, 255, 7];
        byte[] file = new Pixels(5, 2, [.. reds.SelectMany(red => new byte[] { red, (byte)(255 - red), 9, 255 })]).ToPng();
        using MipChain chain = MipChain.Decode(file)!;
        Assert.Equal([(5, 2), (2, 1), (1, 1)], chain.Pictures().Select(level => (level.Width, level.Height)));
        var halves = new Span<uint>((void*)chain.Pictures()[1].Pixels, 3);
        Assert.Equal([40, 215, 9, 255, 255, 0, 9, 255, 148, 108, 9, 255], MemoryMarshal.AsBytes(halves).ToArray());
        Assert.Null(MipChain.Decode(file[..^30]));
    }
}
