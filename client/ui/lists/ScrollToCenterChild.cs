namespace Tidewarden.Client;

/// <summary>Makes the scroll view beside it rest on whole pages. Pages are counted when it is switched on.</summary>
public sealed class ScrollToCenterChild : Component, IDragHandler, IEndDragHandler, IScrollHandler
{
    private const float Arrived = 1e-4f;

    /// <summary>After so many seconds without a move, the fingers have left the touchpad, or the wheel.</summary>
    private const float WheelRest = 0.15f;

    [Bound] public float ScrollSpeed = 8;

    /// <summary>The page that is shown when it is switched on.</summary>
    [Bound] public int InitChild;

    /// <summary>The parent of the pages; the scroll view's content unless named.</summary>
    [Bound] private Node? _uiGrid;

    private ScrollView _scrollRect = null!;
    private int _pageCount;
    private bool _isDrag;
    private float? _scrolledFrom;
    private float _scrolledAt;

    public delegate void ChangePageDelegate(int page);

    public ChangePageDelegate? OnPageChanged { get; set; }

    public int currentPage { get; private set; }

    private float PageOffset => 1f / Math.Max(1, _pageCount - 1);

    private float Position
    {
        get => _scrollRect.Horizontal ? _scrollRect.HorizontalPosition : _scrollRect.VerticalPosition;
        set
        {
            if (_scrollRect.Horizontal) _scrollRect.HorizontalPosition = value;
            else _scrollRect.VerticalPosition = value;
        }
    }

    public int GetTotalPages() => _pageCount;

    /// <summary>Turns to the next page; after the last comes the first.</summary>
    public void ToNext() => SetCurrentPageIndex(currentPage < _pageCount - 1 ? currentPage + 1 : 0);

    /// <summary>Turns to the page before; before the first comes the last.</summary>
    public void ToFront() => SetCurrentPageIndex((currentPage > 0 ? currentPage : _pageCount) - 1);

    public void SetCurrentPageIndex(int index)
    {
        if (index < 0 || index >= _pageCount || index == currentPage) return;
        currentPage = index;
        OnPageChanged?.Invoke(index);
    }

    public void SetEnable(bool enable) => Enabled = Node.Require<ScrollView>().Enabled = enable;

    // A drag that this scroll view passes on to an outer one must not turn a page here.
    public void OnDrag(PointerEvent pointer) => _isDrag = _scrollRect.IsDragging;

    public void OnEndDrag(PointerEvent pointer)
    {
        if (!_isDrag) return;
        _isDrag = false;
        _scrolledFrom = null;
        float pages = Position / PageOffset - currentPage;
        if (_pageCount > 0 && Math.Abs(pages) > Arrived)
            SetCurrentPageIndex(Math.Clamp(currentPage + Math.Sign(pages) + (int)pages, 0, _pageCount - 1));
    }

    public void OnScroll(PointerEvent pointer)
    {
        _scrolledFrom ??= Position;
        _scrolledAt = Time.Now;
    }

    protected override void Awake() => _scrollRect = Node.Require<ScrollView>();

    protected override void OnEnable()
    {
        _pageCount = (_uiGrid ?? _scrollRect.Content)?.Children.Count(page => page.Active) ?? 0;
        SetCurrentPageIndex(InitChild);
    }

    protected override void OnDisable() => _isDrag = false;

    protected override void Update()
    {
        if (_pageCount == 0 || _scrollRect.IsDragging) return;
        if (_scrolledFrom is { } from)
        {
            if (Time.Now - _scrolledAt < WheelRest) return;
            _scrolledFrom = null;
            _scrollRect.StopMoving();
            float page = Position / PageOffset;
            SetCurrentPageIndex((int)(Position > from ? MathF.Ceiling(page - Arrived) : MathF.Floor(page + Arrived)));
        }

        float target = currentPage * PageOffset, position = Position;
        Position = Math.Abs(target - position) < Arrived ? target : float.Lerp(position, target, Math.Min(1, ScrollSpeed * Time.Delta));
    }
}
