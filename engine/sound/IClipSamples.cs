namespace Tidewarden.Engine;

/// <summary>The samples of a clip, handed out a block at a time so that long music never lies unpacked in memory.</summary>
internal interface IClipSamples
{
    const int BlockFrames = 5120;

    int SampleRate { get; }

    /// <summary>1 or 2; in a block they alternate.</summary>
    int Channels { get; }

    int Frames { get; }

    float Seconds => Frames / (float)SampleRate;

    /// <summary>Fills in a block and returns its frames: <see cref="BlockFrames"/> for all but the last.</summary>
    int ReadBlock(int block, Span<short> samples);
}
