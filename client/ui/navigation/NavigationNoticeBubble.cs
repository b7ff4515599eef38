namespace Tidewarden.Client;

/// <summary>The tip above a button of the bottom bar.</summary>
public sealed class NavigationNoticeBubble : Component
{
    private const float ShowTweenDuration = 0.4f, HideTwwenDuration = 0.2f;

    // Over an outer button a centred bubble would leave the screen.
    private const float ArrowFromEdge = 50;

    private Text _descText = null!;
    private Node _arrowTrans = null!;
    private Vector3 _orignScale = Vector3.One;

    /// <summary>Where on the bubble's lower edge its arrow stands.</summary>
    public enum Arrow { Left, Middle, Right }

    public bool IsShowing() => Node.Active && Node.LocalScale != Vector3.Zero;

    public void Show(string text, Arrow type)
    {
        if (IsShowing()) return;
        _descText.Value = text;
        Node.SetActive(true);
        Place(type);
        Tween.StopAll(Node);
        Node.LocalScale = Vector3.Zero;
        Node.ScaleTo(_orignScale, ShowTweenDuration).Eased(Ease.OutBack);
    }

    public void Hide()
    {
        Tween.StopAll(Node);
        Node.ScaleTo(0, HideTwwenDuration).Eased(Ease.InBack).OnComplete(() => Node.SetActive(false));
    }

    protected override void Awake()
    {
        _orignScale = Node.LocalScale;
        _descText = Node.Require<Text>("desc");
        _arrowTrans = Node.Find("arrow")!;
        Node.SetActive(false);
    }

    private void Place(Arrow type)
    {
        Layout.RebuildNow(Node);
        float width = Rect.Width;
        float fromLeft = type switch { Arrow.Left => ArrowFromEdge, Arrow.Middle => width / 2, Arrow.Right => width - ArrowFromEdge };
        Rect.Pivot = Rect.Pivot with { X = fromLeft / width };
        Rect arrow = _arrowTrans.EnsureRect();
        arrow.AnchoredPosition = arrow.AnchoredPosition with { X = fromLeft - width / 2 };
    }
}
