namespace Tidewarden.Client;

/// <summary>Moves the header and the list's top edge a little with a drag. Pushed up they stay there, pulled down they spring back.</summary>
public sealed class PassHeaderPull : Component
{
    private const float MaxDragDownDelta = 60, MaxDragUpDelta = 30, Seconds = 0.2f;

    [Bound] private Rect _topTrans = null!;
    [Bound] private Rect _middleTrans = null!;
    [Bound] private PassLadder _ladder = null!;

    private float _headerY, _listTop;

    /// <summary>How far the header and the list's top edge are above their usual places; negative below them.</summary>
    private float Pulled
    {
        get;
        set
        {
            field = value;
            _topTrans.AnchoredPosition = _topTrans.AnchoredPosition with { Y = _headerY + value };
            _middleTrans.OffsetMax = _middleTrans.OffsetMax with { Y = _listTop + value };
        }
    }

    /// <summary>Moves the header up as far as it goes, which leaves more room for the list.</summary>
    public void Raise() => MoveTo(MaxDragUpDelta);

    public void Reset()
    {
        Tween.StopAll(this);
        Pulled = 0;
    }

    protected override void Awake()
    {
        _headerY = _topTrans.AnchoredPosition.Y;
        _listTop = _middleTrans.OffsetMax.Y;
        var drags = _ladder.Node.Require<ScrollRectEventHandler>();
        drags.OnBeginDragCallback = _ => _ladder.StopScrolling();
        drags.OnDragCallback = pointer =>
        {
            if (pointer.Delta.Y >= 0 || _ladder.List.scrollRect.VerticalPosition >= 1)
                Pulled = Math.Clamp(Pulled + pointer.Delta.Y, -MaxDragDownDelta, MaxDragUpDelta);
        };
        drags.OnEndDragCallback = _ =>
        {
            if (Pulled < 0) MoveTo(0);
        };
    }

    private void MoveTo(float pulled)
    {
        Tween.StopAll(this);
        Tween.To(() => Pulled, value => Pulled = value, pulled, Seconds).For(this);
    }
}
