namespace Tidewarden.Engine;

/// <summary>
/// A change over time. It runs from the moment it is made, first steps in the next motion phase, and can be yielded by a
/// routine, which goes on when it is completed or stopped. The shortcuts for nodes and graphics are extension methods.
/// </summary>
public abstract class Tween : IOperation
{
    // Frame times are summed in floating point: 45 of them must make a second and not miss it by a hair.
    private protected const double Slack = 1e-5;

    private Ease _ease;
    private Curve? _curve;
    private float _delay;
    private int _rounds = 1;
    private Loop _loop;
    private Action? _onStart, _onStep, _onComplete;
    private double _elapsed;
    private int _round;
    private bool _begun, _started;

    private protected Tween(Ease ease = Ease.OutQuad)
    {
        _ease = ease;
        MotionPhase.Add(this);
    }

    /// <summary>Completed or stopped.</summary>
    public bool IsDone { get; private set; }

    public bool Paused { get; set; }

    /// <summary>The time scale: 2 runs twice as fast, delay included.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>What it moves: the key for stopping by target. When that is a node or component and is destroyed, the tween ends quietly.</summary>
    public object? Target { get; private set; }

    /// <summary>Delay and all rounds together; infinite for an endless tween.</summary>
    public float TotalSeconds => _rounds < 0 ? float.PositiveInfinity : _delay + RoundSeconds * _rounds;

    /// <summary>The sequence that steps this tween in place of the motion phase.</summary>
    internal Sequence? Parent { get; set; }

    /// <summary>Has reached its end in this round of its sequence.</summary>
    internal bool Arrived { get; private set; }

    internal bool RunsAlone => !IsDone && Parent is null;

    private protected abstract float RoundSeconds { get; }

    private protected bool Ended => IsDone || Parent is { Ended: true };

    private bool TargetGone => Target is IDestroyable { IsDestroyed: true };

    public static Tween To(float from, float to, float seconds, Action<float> set) => To(() => from, set, to, seconds);

    /// <summary>Counts in whole numbers, exactly even where a float could not tell two amounts apart.</summary>
    public static Tween Count(long from, long to, float seconds, Action<long> set) =>
        new ValueTween<long>(() => from, set, _ => to, (a, b, t) => a + (long)Math.Round(((double)b - a) * t), seconds);

    public static Tween To(Vector3 from, Vector3 to, float seconds, Action<Vector3> set) => To(() => from, set, to, seconds);

    /// <summary>Starts from what <paramref name="get"/> gives when the delay is over.</summary>
    public static Tween To(Func<float> get, Action<float> set, float to, float seconds) =>
        new ValueTween<float>(get, set, _ => to, float.Lerp, seconds);

    public static Tween To(Func<Vector2> get, Action<Vector2> set, Vector2 to, float seconds) =>
        new ValueTween<Vector2>(get, set, _ => to, Vector2.Lerp, seconds);

    public static Tween To(Func<Vector3> get, Action<Vector3> set, Vector3 to, float seconds) =>
        new ValueTween<Vector3>(get, set, _ => to, Vector3.Lerp, seconds);

    public static Tween To(Func<Color> get, Action<Color> set, Color to, float seconds) =>
        new ValueTween<Color>(get, set, _ => to, Color.Lerp, seconds);

    /// <summary>A call after some game seconds. It comes even if whoever asked for it is destroyed, unless <see cref="For"/> names them.</summary>
    public static Tween After(float seconds, Action call) => To(0, 1, seconds, static _ => { }).OnComplete(call);

    public static Sequence Sequence() => new();

    /// <summary>Stops the tweens of a target where they are, without their completion calls.</summary>
    public static void StopAll(object target) => ForEachOn(target, static tween => tween.Stop());

    public static void CompleteAll(object target) => ForEachOn(target, static tween => tween.Complete());

    public static bool AnyOn(object target)
    {
        IReadOnlyList<Tween> tweens = MotionPhase.Tweens;
        for (int i = 0; i < tweens.Count; i++)
            if (tweens[i].RunsOn(target)) return true;
        return false;
    }

    public Tween Eased(Ease ease)
    {
        _ease = ease;
        _curve = null;
        return this;
    }

    /// <summary>The curve is read from time 0 to 1; the last step lands on the goal wherever the curve ends. Null changes nothing.</summary>
    public Tween Eased(Curve? curve)
    {
        _curve = curve ?? _curve;
        return this;
    }

    public Tween Delayed(float seconds)
    {
        _delay = Math.Max(0, seconds);
        return this;
    }

    /// <summary>There and back are two rounds.</summary>
    public Tween Looped(int rounds, Loop loop = Loop.Restart)
    {
        _rounds = Math.Max(1, rounds);
        _loop = loop;
        return this;
    }

    public Tween Endless(Loop loop = Loop.Restart)
    {
        _rounds = -1;
        _loop = loop;
        return this;
    }

    public Tween AtSpeed(float speed)
    {
        Speed = speed;
        return this;
    }

    /// <summary>Names the <see cref="Target"/>. Give one to every tween whose setter touches something that may be destroyed.</summary>
    public Tween For(object target)
    {
        Target = target;
        return this;
    }

    /// <summary>Called when the delay is over, before the start value is read.</summary>
    public Tween OnStart(Action? call) => Add(ref _onStart, call);

    /// <summary>Called after each new value, the last one too.</summary>
    public Tween OnStep(Action? call) => Add(ref _onStep, call);

    public Tween OnComplete(Action? call) => Add(ref _onComplete, call);

    /// <summary>Ends where it is, without the completion call.</summary>
    public virtual void Stop() => IsDone = true;

    /// <summary>Jumps to the end and makes the calls that are still due. An endless tween has no end and is stopped.</summary>
    public void Complete()
    {
        if (_rounds >= 0) MoveTo(TotalSeconds);
        Stop();
    }

    internal void Step(float delta)
    {
        if (TargetGone)
        {
            Stop();
        }
        else if (!Paused)
        {
            _elapsed += delta * Math.Max(0, Speed);
            MoveTo(_elapsed);
        }
    }

    /// <summary>Goes forward to a time counted from before the delay, with all calls on the way.</summary>
    internal void MoveTo(double elapsed)
    {
        if (TargetGone) Stop();
        if (Ended || Arrived || elapsed + Slack < _delay || !Start()) return;

        bool last = elapsed + Slack >= TotalSeconds;
        (int round, float share) = Locate(elapsed);
        for (; _round < round; _round++)
        {
            EndRound(backwards: RunsBackwards(_round), restart: _loop != Loop.Yoyo);
            if (Ended || Arrived) return;
        }

        ShowRound(round, share);
        if (Ended || Arrived) return;
        Arrived = last; // before the calls, which may complete this very tween
        _onStep?.Invoke();
        if (!last) return;
        if (Parent is null) Stop();
        _onComplete?.Invoke();
    }

    /// <summary>Goes back to an earlier time without any call, for a sequence that restarts or runs backwards.</summary>
    internal void MoveBackTo(double elapsed)
    {
        if (Ended || !_started || !_begun || TargetGone || (Arrived && elapsed > TotalSeconds)) return;
        (_round, float share) = elapsed <= _delay ? (0, 0) : Locate(elapsed);
        Arrived = false;
        _started = elapsed > _delay;
        ShowBack(RunsBackwards(_round) ? 1 - share : share, _loop == Loop.Onward ? _round : 0);
    }

    /// <summary>Reads the start values; once in a tween's life.</summary>
    private protected virtual void Begin()
    {
    }

    /// <param name="roundsBefore">The rounds before this one with <see cref="Loop.Onward"/>, in which rounds add up; else 0.</param>
    private protected abstract void Show(float share, int roundsBefore);

    private protected virtual void ShowBack(float share, int roundsBefore) => Show(share, roundsBefore);

    private protected virtual void EndRound(bool backwards, bool restart)
    {
    }

    private protected float Shape(float share) => _curve is null || share >= 1 ? _ease.At(share) : _curve.Evaluate(share);

    private static void ForEachOn(object target, Action<Tween> act)
    {
        IReadOnlyList<Tween> tweens = MotionPhase.Tweens;
        for (int i = 0, count = tweens.Count; i < count; i++)
            if (tweens[i].RunsOn(target)) act(tweens[i]);
    }

    private bool RunsOn(object target) => RunsAlone && target.Equals(Target);

    private bool Start()
    {
        if (_started) return true;
        _started = true;
        _onStart?.Invoke();
        return !Ended && !Arrived;
    }

    private (int Round, float Share) Locate(double elapsed)
    {
        if (elapsed + Slack >= TotalSeconds) return (_rounds - 1, 1);
        if (RoundSeconds <= 0) return (0, 1);
        double rounds = Math.Max(0, elapsed - _delay) / RoundSeconds;
        return ((int)rounds, (float)(rounds % 1));
    }

    private bool RunsBackwards(int round) => _loop == Loop.Yoyo && round % 2 == 1;

    private void ShowRound(int round, float share)
    {
        if (!_begun) Begin();
        _begun = true;
        if (RunsBackwards(round)) ShowBack(1 - share, 0);
        else Show(share, _loop == Loop.Onward ? round : 0);
    }

    private Tween Add(ref Action? calls, Action? call)
    {
        calls += call;
        return this;
    }
}
