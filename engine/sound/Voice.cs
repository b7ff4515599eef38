using System.Buffers;

namespace Tidewarden.Engine;

/// <summary>One playback in the mixer. The main thread sets its public fields; everything else belongs to the device's thread.</summary>
internal sealed class Voice
{
    /// <summary>Changes of volume, pauses and stops take up to 8 ms; done at once they would click.</summary>
    private const float GainStep = 1 / (0.008f * Mixer.SampleRate);

    public volatile float Volume;
    public volatile bool Loop;
    public volatile bool Paused;
    public volatile bool Stopped;

    private readonly IClipSamples _clip;
    private readonly short[] _block = ArrayPool<short>.Shared.Rent(2 * IClipSamples.BlockFrames);
    private readonly double _stride;
    private int _delayFrames;
    private int _nextBlock;
    private int _blockFrames;
    private int _frameInBlock;
    private Vector2 _earlier;
    private Vector2 _later;
    private double _between = 2;
    private float _gain = float.NaN;
    private bool _pastTheEnd;

    /// <param name="elapsed">Seconds of it that are over; below 0, how long it waits.</param>
    public Voice(IClipSamples clip, double elapsed)
    {
        _clip = clip;
        _stride = clip.SampleRate / (double)Mixer.SampleRate;
        _delayFrames = (int)(Math.Max(0, -elapsed) * Mixer.SampleRate);
        if (elapsed <= 0) return;

        (_nextBlock, _frameInBlock) = Math.DivRem((int)((long)(elapsed * clip.SampleRate) % clip.Frames), IClipSamples.BlockFrames);
        _blockFrames = clip.ReadBlock(_nextBlock++, _block);
        _gain = 0;
    }

    /// <summary>Adds itself to the frames (left, right). False when it has ended and must not be asked again.</summary>
    public bool AddTo(Span<Vector2> frames)
    {
        if (Sound(frames)) return true;
        ArrayPool<short>.Shared.Return(_block);
        return false;
    }

    private bool Sound(Span<Vector2> frames)
    {
        bool stopped = Stopped;
        bool halting = stopped || Paused;
        float target = halting ? 0 : Volume;
        // A ramp at the start would blunt a click's attack.
        if (float.IsNaN(_gain) || _delayFrames > 0) _gain = target;
        if (halting && _gain == 0) return !stopped;

        int waited = Math.Min(_delayFrames, frames.Length);
        _delayFrames -= waited;
        foreach (ref Vector2 frame in frames[waited..])
        {
            for (; _between >= 1; _between--)
            {
                if (_pastTheEnd) return false;
                _earlier = _later;
                _later = NextFrame();
            }
            _gain += Math.Clamp(target - _gain, -GainStep, GainStep);
            if (halting && _gain == 0) return !stopped;
            frame += Vector2.Lerp(_earlier, _later, (float)_between) * _gain;
            _between += _stride;
        }
        return true;
    }

    private Vector2 NextFrame()
    {
        if (_frameInBlock == _blockFrames)
        {
            if ((long)_nextBlock * IClipSamples.BlockFrames >= _clip.Frames)
            {
                _pastTheEnd = !Loop;
                if (_pastTheEnd) return Vector2.Zero;
                _nextBlock = 0;
            }
            _blockFrames = _clip.ReadBlock(_nextBlock++, _block);
            _frameInBlock = 0;
        }
        int left = _frameInBlock++ * _clip.Channels;
        return new Vector2(_block[left], _block[left + _clip.Channels - 1]) / 32768f;
    }
}
