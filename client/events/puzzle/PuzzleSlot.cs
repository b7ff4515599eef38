namespace Tidewarden.Client;

/// <summary>A cell of the frame: its piece in colour, or the grey ghost of the one that is missing.</summary>
public sealed class PuzzleSlot : Component
{
    private const float GhostAlpha = 0.4f;

    [Bound] private int _piece;
    [Bound] private Image _picture = null!;
    [Bound] private Node _flag = null!;
    [Bound] private Button _button = null!;

    public Node Picture => _picture.Node;

    public bool IsUniversal => _flag.Active;

    public void SetPicture(Sprite? sprite)
    {
        _picture.Sprite = sprite;
        _picture.SetNativeSize();
    }

    public void SetFilled(bool isFilled)
    {
        Utils.SetImageGreyStatus(_picture, isFilled);
        _picture.Alpha = isFilled ? 1 : GhostAlpha;
        if (!isFilled) _flag.SetActive(false);
    }

    /// <summary>The mark of a universal piece.</summary>
    public void SetUniversal(bool isUniversal) => _flag.SetActive(isUniversal);

    protected override void Awake() => _button.Clicked += () => UIPuzzle.Instance.Alive()?.OnSlotClick(_piece);
}
