using System.Runtime.InteropServices;
using Tidewarden.Content;
using Tidewarden.Play;

namespace Tidewarden.Bench;

/// <summary>
/// Writes what the game sounds like into artifacts/sounds, for somebody to listen to: every clip, a few scenes as they are played, and a tour
/// of all the short clips. Prints how long, loud and bright each is, and where in the tour it comes.
/// </summary>
public static class SoundBench
{
    private const int SpectrumFrames = 4096;
    private const float LongestInTour = 7, TourGap = 0.4f;

    private static readonly string[] Player =
    [
        "server island 3 3 3 3 3 2", "server unlock all", "server guides-seen all", "server set money 100000", "server set tili 200", "sign-in",
        "wait 6",
    ];

    private static readonly (string Name, string[] Steps)[] Scenes =
    [
        ("fifty spins",
        [
            "repeat 10", "server next-spin 3 5 7 tili 9", "end", "press WheelButton", "wait 1.2", "release",
            "repeat 50", "expect-event OnWheelRotateFinish", "end", "wait 3",
        ]),
        ("a large win", ["server next-spin 1", "click WheelButton", "expect-wheel-free", "wait 3"]),
        ("an attack", ["server next-target destroy", "server next-spin fire", "click WheelButton", "play-round", "wait 8"]),
        ("a raid", ["server king-at 0", "server next-spin steal", "click WheelButton", "play-round", "wait 8"]),
    ];

    private static List<Vector2>? _heard;

    public static void Run()
    {
        string folder = Directory.CreateDirectory(Path.Combine(ContentFolders.Root, "..", "sounds")).FullName;
        World.Hook(FramePhase.Draw, Listen);
        Console.WriteLine($"{"",-42}{"s",6}{"loudest",9}{"playing",9}{"> 5 kHz",9}   octaves from 63 Hz to 8 kHz               tour");

        List<Vector2> tour = [];
        Archive archive = Archive.Open(ContentFolders.PackedArchive("lz4_audios"))!;
        foreach (AudioClip clip in archive.Names.Order(StringComparer.Ordinal).Select(name => archive.Load<AudioClip>(name)!))
        {
            string name = Path.GetFileNameWithoutExtension(clip.Name);
            bool inTour = clip.Length < LongestInTour;
            Write(folder, name, SamplesOf(clip.Samples),
                inTour ? TimeSpan.FromSeconds((double)tour.Count / Mixer.SampleRate).ToString(@"m\:ss") : "");
            foreach ((int index, IClipSamples take) in clip.Takes.Index().Skip(1))
                Write(folder, $"{name} {index + 1}", SamplesOf(take));
            if (inTour) tour.AddRange([.. SamplesOf(clip.Samples), .. new Vector2[(int)(TourGap * Mixer.SampleRate)]]);
        }

        Write(folder, "- tour", CollectionsMarshal.AsSpan(tour));

        foreach ((string name, string[] steps) in Scenes)
        {
            _heard = [];
            using (var play = new PlaySession())
            {
                new Scenario(name, Player).Run(play);
                _heard.Clear();
                new Scenario(name, steps).Run(play);
            }

            Write(folder, $"- {name}", CollectionsMarshal.AsSpan(_heard));
            _heard = null;
        }
    }

    /// <summary>Takes the place of the sound device, on the game's clock.</summary>
    private static void Listen()
    {
        if (_heard is null) return;
        Speaker.Mixer ??= new Mixer();
        var frames = new Vector2[Mixer.SampleRate / Time.FrameRate];
        Speaker.Mixer.Fill(frames);
        _heard.AddRange(frames);
    }

    private static Vector2[] SamplesOf(IClipSamples clip)
    {
        var all = new Vector2[clip.Frames];
        short[] block = new short[2 * IClipSamples.BlockFrames];
        for (int i = 0; i < all.Length; i++)
        {
            (int index, int within) = Math.DivRem(i, IClipSamples.BlockFrames);
            if (within == 0) clip.ReadBlock(index, block);
            all[i] = new Vector2(block[within * clip.Channels], block[(within + 1) * clip.Channels - 1]) / 32768f;
        }

        return all;
    }

    private static void Write(string folder, string name, ReadOnlySpan<Vector2> frames, string tour = "")
    {
        float[] middle = new float[frames.Length];
        for (int i = 0; i < middle.Length; i++) middle[i] = (frames[i].X + frames[i].Y) / 2;
        (double bright, string octaves) = SpectrumOf(middle);
        Console.WriteLine($"{name,-42}{middle.Length / (double)Mixer.SampleRate,6:0.00}{Loudness.AtItsLoudest(middle),9:0.0}"
            + $"{Loudness.WhilePlaying(Loudness.Powers(middle)),9:0.0}{bright,9:0.0%}   {octaves}{tour,7}");

        using var file = new BinaryWriter(File.Create(Path.Combine(folder, name + ".wav")));
        file.Write("RIFF"u8);
        file.Write(36 + 4 * frames.Length);
        file.Write("WAVEfmt "u8);
        file.Write(16);
        file.Write((short)1);
        file.Write((short)2);
        file.Write(Mixer.SampleRate);
        file.Write(4 * Mixer.SampleRate);
        file.Write((short)4);
        file.Write((short)16);
        file.Write("data"u8);
        file.Write(4 * frames.Length);
        foreach (Vector2 frame in frames)
        {
            file.Write((short)(frame.X * short.MaxValue));
            file.Write((short)(frame.Y * short.MaxValue));
        }
    }

    /// <summary>The share of the energy above 5 kHz, and the level of each octave against the strongest, in dB.</summary>
    private static (double Bright, string Octaves) SpectrumOf(ReadOnlySpan<float> samples)
    {
        double[] octaves = new double[8];
        double all = 0, bright = 0;
        var window = new Complex[SpectrumFrames];
        for (int start = -SpectrumFrames / 2; start < samples.Length; start += SpectrumFrames / 2)
        {
            for (int i = 0; i < window.Length; i++)
                window[i] = start + i >= 0 && start + i < samples.Length
                    ? samples[start + i] * (0.5 - 0.5 * Math.Cos(Math.Tau * (i + 0.5) / window.Length))
                    : 0;
            Transform(window);
            for (int i = 1; i < SpectrumFrames / 2; i++)
            {
                double hertz = (double)i * Track.SampleRate / SpectrumFrames;
                double power = window[i].Magnitude * window[i].Magnitude;
                all += power;
                if (hertz > 5000) bright += power;
                int octave = (int)Math.Round(Math.Log2(hertz / 62.5));
                if (octave >= 0 && octave < octaves.Length) octaves[octave] += power;
            }
        }

        return (bright / all, string.Concat(octaves.Select(power => $"{10 * Math.Log10(Math.Max(power, 1e-12) / octaves.Max()),5:0}")));
    }

    /// <summary>The fast Fourier transform, in place.</summary>
    private static void Transform(Complex[] waves)
    {
        for (int i = 1, mirrored = 0; i < waves.Length; i++)
        {
            int bit = waves.Length / 2;
            for (; (mirrored & bit) != 0; bit /= 2) mirrored ^= bit;
            mirrored ^= bit;
            if (i < mirrored) (waves[i], waves[mirrored]) = (waves[mirrored], waves[i]);
        }

        for (int half = 1; half < waves.Length; half *= 2)
        {
            for (int i = 0; i < half; i++)
            {
                Complex turn = Complex.FromPolarCoordinates(1, -Math.PI * i / half);
                for (int at = i; at < waves.Length; at += 2 * half)
                {
                    Complex odd = turn * waves[at + half];
                    (waves[at], waves[at + half]) = (waves[at] + odd, waves[at] - odd);
                }
            }
        }
    }
}
