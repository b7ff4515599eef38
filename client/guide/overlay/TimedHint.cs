namespace Tidewarden.Client;

/// <summary>A hint that is seen from a moment of game time on.</summary>
public abstract class TimedHint : Component
{
    private const float Never = float.MaxValue;

    private float _showTime = Never;

    /// <summary>It is neither seen nor waiting to be.</summary>
    public bool hidden => _showTime == Never;

    public bool visible { get; private set; }

    public void Show(float delay) => _showTime = Time.Now + delay;

    public virtual void Hide()
    {
        _showTime = Never;
        Update();
    }

    protected override void Update()
    {
        visible = Time.Now > _showTime;
        Present(visible);
    }

    /// <summary>Called in every frame.</summary>
    protected abstract void Present(bool shown);

    /// <param name="offsetOnScreen">For a thing in the scene: the offset is in points, not in the space of its parent.</param>
    private protected static void PlaceOn(Node hand, Node target, Vector3 offset, float scale, bool offsetOnScreen = false)
    {
        Vector2 point;
        if (target.Rect is { } rect)
        {
            point = GuideTarget.ToScreen(target, target.ToWorld(rect.Area.Center.WithZ() + offset));
        }
        else if (offsetOnScreen)
        {
            point = GuideTarget.ToScreen(target, target.Position) + offset.XY();
        }
        else
        {
            Vector3 place = target.LocalPosition + offset;
            point = GuideTarget.ToScreen(target, target.Parent?.ToWorld(place) ?? place);
        }
        hand.Position = point.WithZ();
        hand.LocalScale = new Vector3(scale);
    }
}
