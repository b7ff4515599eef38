namespace Tidewarden.Content;

/// <summary>
/// How loud something is to the ear, in dB below full scale: rumble counts little and brightness more, much as in broadcasting.
/// Recipes give levels in these terms, so a balance holds whatever the instruments are made of.
/// </summary>
internal static class Loudness
{
    private const double BlockSeconds = 0.01;

    /// <summary>Of the loudest 0.15 s, about the time over which the ear sums a short sound.</summary>
    public static float AtItsLoudest(ReadOnlySpan<float> samples) => Decibels(Powers(samples, window: 15).Max());

    /// <summary>Of all the stretches in which it plays; rests do not count.</summary>
    public static float WhilePlaying(ReadOnlySpan<float> samples)
    {
        double[] powers = Powers(samples, window: 40);
        double gate = powers.Max() / 100;
        return Decibels(powers.Where(power => power >= gate).Average());
    }

    public static float Gain(float decibels) => MathF.Pow(10, decibels / 20);

    private static float Decibels(double power) => 10 * (float)Math.Log10(Math.Max(power, 1e-20));

    private static double[] Powers(ReadOnlySpan<float> samples, int window)
    {
        var rumble = new Filter(60, 0.5f);
        var presence = new Filter(1500, 0.5f);
        int blockFrames = Track.Frames(BlockSeconds);
        double[] powers = new double[samples.Length / blockFrames + 1];
        for (int i = 0; i < samples.Length; i++)
        {
            (float low, float band, float high) = presence.Step(rumble.Step(samples[i]).High);
            float heard = low + 1.26f * band + 1.58f * high;
            powers[i / blockFrames] += heard * heard / (blockFrames * window);
        }
        for (int block = 0; block < powers.Length; block++)
        {
            for (int later = block + 1; later < Math.Min(powers.Length, block + window); later++) powers[block] += powers[later];
        }
        return powers;
    }
}
