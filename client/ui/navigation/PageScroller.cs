namespace Tidewarden.Client;

/// <summary>
/// A scroll view that rests only on whole pages: the children of its content, each as wide as the view, side by side. A drag turns
/// the page when it goes far enough or is let go in motion.
/// </summary>
public sealed class PageScroller : ScrollView
{
    public const float Seconds = 0.32f;
    public const Ease Easing = Ease.OutCubic;

    private const float TurningShare = 0.25f;
    private const float FlickPagesPerSecond = 0.6f;

    /// <summary>The gap between two pages, seen only while they move.</summary>
    [Bound] private float _spacing;

    // In pages: 2.5 is half way from the third to the fourth.
    private float _place, _placeAtPress, _placeLastFrame, _speed;
    private bool _dragging;

    /// <summary>When the pages begin to head for another page, not when they arrive.</summary>
    public event Action<int>? PageChanged;

    public event Action? ChangeStarted;
    public event Action? ChangeEnded;

    public int CurrentPage { get; private set; }

    public bool IsMoving { get; private set; }

    /// <summary>0 at the first page and 1 at the last.</summary>
    public float Progress => _place / LastPage;

    /// <summary>Forbidding it also ends a swipe under way, on the page where that began.</summary>
    public bool CanSwipe
    {
        get;
        set
        {
            field = value;
            if (!value && _dragging) ChangePage(CurrentPage);
        }
    } = true;

    private int LastPage => Content!.Children.Count - 1;

    private float Stride => Viewport.EnsureRect().Width + _spacing;

    /// <summary>Stands on the page at once, and tells nobody.</summary>
    public void StartAt(int page)
    {
        CurrentPage = page;
        MoveTo(page);
    }

    public void ChangePage(int page)
    {
        if (page < 0 || page > LastPage || page == CurrentPage && !_dragging) return;
        bool turns = page != CurrentPage;
        CurrentPage = page;
        _dragging = false;
        BeginMove();
        Content!.EnsureRect().ComeTo(PlaceOf(page), Tween.To(_place, page, Seconds, MoveTo).Eased(Easing).For(this).OnComplete(EndMove));
        if (turns) PageChanged?.Invoke(page);
    }

    public override void OnBeginDrag(PointerEvent pointer)
    {
        Vector2 way = Vector2.Abs(pointer.Position - pointer.PressPosition);
        if (!CanSwipe || way.Y > way.X) return;
        _dragging = true;
        _speed = 0;
        _placeLastFrame = _place;
        _placeAtPress = _place + (pointer.Position.X - pointer.PressPosition.X) / Stride;
        BeginMove();
    }

    public override void OnDrag(PointerEvent pointer)
    {
        if (_dragging)
            MoveTo(Math.Clamp(_placeAtPress - (pointer.Position.X - pointer.PressPosition.X) / Stride, 0, LastPage));
    }

    public override void OnEndDrag(PointerEvent pointer)
    {
        if (!_dragging) return;
        if (pointer.Delta != Vector2.Zero) MeasureSpeed(); // the finger was lifted in motion
        float way = _place - CurrentPage;
        int step = Math.Abs(_speed) > FlickPagesPerSecond ? Math.Sign(_speed)
            : Math.Abs(way) > TurningShare ? Math.Sign(way)
            : 0;
        int page = step switch
        {
            > 0 => (int)MathF.Ceiling(_place),
            < 0 => (int)MathF.Floor(_place),
            _ => CurrentPage,
        };
        ChangePage(page);
    }

    // The mouse wheel belongs to the lists on the pages.
    public override void OnScroll(PointerEvent pointer)
    {
    }

    protected override void Awake()
    {
        Horizontal = true;
        for (int i = 0; i <= LastPage; i++)
            Content!.Children[i].EnsureRect().Set(new Vector2(i, 0), new Vector2(i + 1, 1), new Vector2(0.5f), new Vector2(i * _spacing, 0), default);
    }

    protected override void OnDisable()
    {
        if (_dragging) ChangePage(CurrentPage);
    }

    protected override void LateUpdate()
    {
        if (_dragging) MeasureSpeed();
    }

    private void MeasureSpeed()
    {
        if (Time.Delta <= 0) return;
        _speed = float.Lerp(_speed, (_place - _placeLastFrame) / Time.Delta, Math.Min(1, Time.Delta * 18));
        _placeLastFrame = _place;
    }

    private void MoveTo(float place)
    {
        _place = place;
        Content!.EnsureRect().AnchoredPosition = PlaceOf(place);
    }

    private Vector2 PlaceOf(float page) => new(-page * Stride, 0);

    private void BeginMove()
    {
        Tween.StopAll(this);
        if (IsMoving) return;
        IsMoving = true;
        ChangeStarted?.Invoke();
    }

    private void EndMove()
    {
        IsMoving = false;
        ChangeEnded?.Invoke();
    }
}
