using Tidewarden.Content;

namespace Tidewarden.UnitTests;

/// <summary>Listens to every clip of the built audio archive.</summary>
public sealed class GameSoundsTests : WorldTest
{
    [Fact]
    public void No_clip_is_inaudible_too_loud_or_clicks_at_its_ends()
    {
        Archive archive = Archive.Open(ContentFolders.PackedArchive("lz4_audios"))!;
        Assert.NotEmpty(archive.Names);
        Assert.All(archive.Names.Select(name => archive.Load<AudioClip>(name)!), clip =>
        {
            float[] left = LeftOf(clip.Samples);
            Assert.InRange(left.Max(Math.Abs), 0.05f, 0.9f);
            if (clip.Name.Contains("BackgroundMusic"))
            {
                Assert.InRange(Loudness.WhilePlaying(left), -29, -24);
                Assert.InRange(Math.Abs(left[0] - left[^1]), 0, 0.01f);
            }
            else
            {
                Assert.InRange(Loudness.AtItsLoudest(left), -30, -14);
                Assert.InRange(Math.Abs(left[0]) + Math.Abs(left[^1]), 0, 0.015f);
            }
        });
    }

    private static float[] LeftOf(IClipSamples clip)
    {
        float[] left = new float[clip.Frames];
        short[] block = new short[2 * IClipSamples.BlockFrames];
        for (int i = 0; i < left.Length; i++)
        {
            (int index, int within) = Math.DivRem(i, IClipSamples.BlockFrames);
            if (within == 0) clip.ReadBlock(index, block);
            left[i] = block[within * clip.Channels] / 32768f;
        }
        return left;
    }
}
