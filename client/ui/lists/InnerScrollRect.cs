namespace Tidewarden.Client;

/// <summary>
/// A scroll view inside others that hands a drag across its own axis to all of them, but only once the drag has gone some way:
/// a finger that starts askew can still turn into this view's direction.
/// </summary>
public sealed class InnerScrollRect : ScrollView
{
    /// <summary>How far a drag across this view's axis has to go before the outer views get it, as a share of the screen.</summary>
    [Bound] public float dragDeltaRate = 0.05f;

    private DragTarget _dragTarget;

    private enum DragTarget { Self, Parent, Uncertain }

    public override void OnPotentialDrag(PointerEvent pointer)
    {
        TellParents<IPotentialDragHandler>(pointer, static (handler, passed) => handler.OnPotentialDrag(passed));
        base.OnPotentialDrag(pointer);
    }

    public override void OnBeginDrag(PointerEvent pointer)
    {
        _dragTarget = PointerDispatch.HandlerAt<IBeginDragHandler>(Node.Parent) is null ? DragTarget.Self : TargetOf(pointer);
        if (_dragTarget == DragTarget.Self)
        {
            base.OnBeginDrag(pointer);
        }
        else if (_dragTarget == DragTarget.Parent)
        {
            TellParents<IBeginDragHandler>(pointer, static (handler, passed) => handler.OnBeginDrag(passed));
        }
    }

    public override void OnDrag(PointerEvent pointer)
    {
        if (_dragTarget == DragTarget.Uncertain) OnBeginDrag(pointer);
        if (_dragTarget == DragTarget.Self)
        {
            base.OnDrag(pointer);
        }
        else if (_dragTarget == DragTarget.Parent)
        {
            TellParents<IDragHandler>(pointer, static (handler, passed) => handler.OnDrag(passed));
        }
    }

    public override void OnEndDrag(PointerEvent pointer)
    {
        if (_dragTarget == DragTarget.Self)
        {
            base.OnEndDrag(pointer);
        }
        else if (_dragTarget == DragTarget.Parent)
        {
            TellParents<IEndDragHandler>(pointer, static (handler, passed) => handler.OnEndDrag(passed));
        }
        _dragTarget = DragTarget.Self;
    }

    private DragTarget TargetOf(PointerEvent pointer)
    {
        Vector2 way = Vector2.Abs(pointer.Position - pointer.PressPosition);
        Vector2 threshold = Screen.Size * dragDeltaRate;
        if (way.X > way.Y && !Horizontal) return way.X >= threshold.X ? DragTarget.Parent : DragTarget.Uncertain;
        if (way.X < way.Y && !Vertical) return way.Y >= threshold.Y ? DragTarget.Parent : DragTarget.Uncertain;
        return DragTarget.Self;
    }

    private void TellParents<T>(PointerEvent pointer, Action<T, PointerEvent> call) where T : class
    {
        for (Node? parent = Node.Parent; parent is not null; parent = parent.Parent)
            PointerDispatch.Send(parent, pointer, call);
    }
}
