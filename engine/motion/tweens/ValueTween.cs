namespace Tidewarden.Engine;

/// <summary>Takes one value from where it is when the tween starts (after its delay) to where it should be.</summary>
internal sealed class ValueTween<T>(Func<T> get, Action<T> set, Func<T, T> goal, Func<T, T, float, T> mix, float seconds) : Tween
{
    private T _from = default!;
    private T _to = default!;

    private protected override float RoundSeconds => Math.Max(0, seconds);

    private protected override void Begin()
    {
        _from = get();
        _to = goal(_from);
    }

    private protected override void Show(float share, int roundsBefore)
    {
        float way = Shape(share) + roundsBefore;
        set(way == 1 ? _to
            : way == 0 ? _from
            : mix(_from, _to, way));
    }
}
