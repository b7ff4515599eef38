namespace Tidewarden.Content;

/// <summary>Reverberation: echoes of several lengths that never coincide, each duller than the last, then smeared.</summary>
internal static class Room
{
    private const float RingSeconds = 1.3f;
    private const float Dullness = 0.35f;

    private static readonly int[] EchoFrames = [1153, 1291, 1433, 1571, 1709, 1867];
    private static readonly int[] SmearFrames = [587, 431, 239];

    /// <summary>What the room adds to a sound, about as loud as the sound itself. Each side hears a slightly different room.</summary>
    public static float[] Echo(ReadOnlySpan<float> sound, int side)
    {
        // Bass in a room is only mud.
        float[] input = new float[sound.Length + Track.Frames(RingSeconds)];
        var lowCut = new Filter(250);
        for (int i = 0; i < input.Length; i++) input[i] = lowCut.Step(i < sound.Length ? sound[i] : 0).High + 1e-18f;

        float[] output = new float[input.Length];
        foreach (int frames in EchoFrames) AddEcho(input, output, frames + 26 * side);
        foreach (int frames in SmearFrames) Smear(output, frames + 14 * side);
        return output;
    }

    private static void AddEcho(float[] input, float[] output, int frames)
    {
        float feedback = Loudness.Gain(-60f * frames / Track.Frames(RingSeconds));
        float[] ring = new float[frames];
        float dulled = 0;
        for (int i = 0, at = 0; i < input.Length; i++, at = at + 1 == frames ? 0 : at + 1)
        {
            output[i] += ring[at] * 0.25f;
            dulled += (ring[at] - dulled) * (1 - Dullness);
            ring[at] = input[i] + dulled * feedback;
        }
    }

    private static void Smear(float[] samples, int frames)
    {
        float[] ring = new float[frames];
        for (int i = 0, at = 0; i < samples.Length; i++, at = at + 1 == frames ? 0 : at + 1)
        {
            float delayed = ring[at];
            ring[at] = samples[i] + 0.6f * delayed;
            samples[i] = delayed - 0.6f * ring[at];
        }
    }
}
