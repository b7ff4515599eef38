namespace Tidewarden.Client;

/// <summary>A ship that sails to and fro. Its picture faces right.</summary>
public sealed class UIMapAerialViewShip : Component
{
    private const float SecondsAtEnd = 2;

    [Bound] private Skeleton _spineAnimation = null!;
    [Bound] private Rect _rtStart = null!;
    [Bound] private Rect _rtEnd = null!;
    [Bound] private float _initDelayTime = 0;
    [Bound] private float _sailingTime = 1;
    [Bound] private float _stayTime = 0;

    private Node Ship => _spineAnimation.Node;

    protected override void OnEnable()
    {
        // A leg from before it was switched off would pull against the new one.
        Tween.StopAll(Ship);
        Ship.LocalPosition = _rtStart.Node.LocalPosition;
        Ship.SetActive(false);
        Run(Appear());
    }

    private IEnumerator Appear()
    {
        yield return Wait.Seconds(_initDelayTime);
        Ship.SetActive(true);
        while (true)
        {
            yield return Wait.Seconds(0.1f);
            yield return Leg(_rtEnd, _stayTime);
            yield return Leg(_rtStart, SecondsAtEnd);
        }
    }

    private Tween Leg(Rect end, float delay)
    {
        Vector3 to = end.Node.LocalPosition;
        return Ship.MoveLocalTo(to, _sailingTime).Eased(Ease.InOutSine).Delayed(delay)
            .OnStart(() => Ship.LocalEuler = new Vector3(0, to.X > Ship.LocalPosition.X ? 0 : 180, 0));
    }
}
