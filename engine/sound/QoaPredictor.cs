using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Tidewarden.Engine;

/// <summary>Guesses a channel's next sample from its last four, and learns from each correction. Packer and unpacker run it in step.</summary>
public struct QoaPredictor
{
    /// <summary>What its state takes at the start of a block.</summary>
    public const int Bytes = 16;

    public const int Scales = 16;

    private static readonly int[] Corrections = MakeCorrections();

    private Vector128<int> _history;
    private Vector128<int> _weights;

    /// <summary>Goes on in a straight line.</summary>
    public static QoaPredictor Untaught => new() { _weights = Vector128.Create(0, 0, -1 << 13, 2 << 13) };

    public readonly int Prediction => Vector128.Dot(_history, _weights) >> 13;

    /// <summary>The sum of the squared weights, in which 1 is a weight of 1. Large ones make it ring.</summary>
    public readonly float Strain => Vector128.Dot(Vector128.ConvertToSingle(_weights), Vector128.ConvertToSingle(_weights)) / (1 << 26);

    /// <param name="code">Three bits: the size in the upper two, the sign in the lowest.</param>
    public static int Correction(int scale, int code) => Corrections[scale * 8 + code];

    public static QoaPredictor Read(ReadOnlySpan<byte> state) => new() { _history = ReadFour(state), _weights = ReadFour(state[8..]) };

    public readonly void Write(Span<byte> state)
    {
        for (int tap = 0; tap < 4; tap++)
        {
            BinaryPrimitives.WriteInt16BigEndian(state[(2 * tap)..], (short)_history[tap]);
            BinaryPrimitives.WriteInt16BigEndian(state[(8 + 2 * tap)..], short.CreateSaturating(_weights[tap]));
        }
    }

    /// <summary>The corrected sample.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public int Advance(int prediction, int correction)
    {
        int sample = Math.Clamp(prediction + correction, short.MinValue, short.MaxValue);
        var step = Vector128.Create(correction >> 4);
        _weights += Vector128.ConditionalSelect(Vector128.LessThan(_history, Vector128<int>.Zero), -step, step);
        _history = Vector128.Shuffle(_history, Vector128.Create(1, 2, 3, 3)).WithElement(3, sample);
        return sample;
    }

    private static Vector128<int> ReadFour(ReadOnlySpan<byte> bytes) => Vector128.Create<int>(
    [
        BinaryPrimitives.ReadInt16BigEndian(bytes), BinaryPrimitives.ReadInt16BigEndian(bytes[2..]),
        BinaryPrimitives.ReadInt16BigEndian(bytes[4..]), BinaryPrimitives.ReadInt16BigEndian(bytes[6..]),
    ]);

    private static int[] MakeCorrections()
    {
        double[] steps = [0.75, -0.75, 2.5, -2.5, 4.5, -4.5, 7, -7];
        return [.. from scale in Enumerable.Range(1, Scales)
                   from step in steps
                   select (int)Math.Round(Math.Round(Math.Pow(scale, 2.75)) * step, MidpointRounding.AwayFromZero)];
    }
}
