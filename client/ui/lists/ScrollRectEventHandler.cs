namespace Tidewarden.Client;

/// <summary>The drags of its node as callbacks.</summary>
public sealed class ScrollRectEventHandler : Component, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    public Action<PointerEvent>? OnBeginDragCallback { get; set; }
    public Action<PointerEvent>? OnDragCallback { get; set; }
    public Action<PointerEvent>? OnEndDragCallback { get; set; }

    public void OnBeginDrag(PointerEvent pointer) => OnBeginDragCallback?.Invoke(pointer);

    public void OnDrag(PointerEvent pointer) => OnDragCallback?.Invoke(pointer);

    public void OnEndDrag(PointerEvent pointer) => OnEndDragCallback?.Invoke(pointer);
}
