using System.Runtime.CompilerServices;

namespace Tidewarden.Content;

/// <summary>A two-pole state-variable filter; it stays stable while its frequency sweeps.</summary>
internal sealed class Filter
{
    private readonly float _damping;
    private float _hertz;
    private float _slope;
    private float _scale;
    private float _bandState;
    private float _lowState;

    public Filter(float hertz, float q = 0.707f)
    {
        _damping = 1 / q;
        Tune(hertz);
    }

    public void Tune(float hertz)
    {
        if (hertz == _hertz) return;
        _hertz = hertz;
        _slope = MathF.Tan(MathF.PI * hertz / Track.SampleRate);
        _scale = 1 / (1 + _slope * (_slope + _damping));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public (float Low, float Band, float High) Step(float input)
    {
        // The tiny offset keeps a fading state out of the denormal numbers, which are a hundred times slower.
        float high = (input + 1e-18f - (_slope + _damping) * _bandState - _lowState) * _scale;
        float band = _slope * high + _bandState;
        float low = _slope * band + _lowState;
        _bandState = 2 * band - _bandState;
        _lowState = 2 * low - _lowState;
        return (low, band * _damping, high);
    }
}
