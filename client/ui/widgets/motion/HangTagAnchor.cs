namespace Tidewarden.Client;

/// <summary>A tag that swings on a rope from the top of the screen. It is let down to a window's upper edge, and pulled up again.</summary>
public sealed class HangTagAnchor : Component
{
    private const float MoveSeconds = 0.4f, SwingDegrees = 8, SwingRate = 2;

    /// <summary>How much further than its own height a hidden tag is pulled up, so that no corner shows while it swings on.</summary>
    private const float SwingRoom = 30;

    /// <summary>Its height is the rope's length; it has the children "Rope" and "Tag".</summary>
    [Bound] private Template _prefab = null!;
    [Bound] private Sprite? _tagSprite = null;
    [Bound] private Sprite? _ropeSprite = null;

    /// <summary>How much longer the rope is than the way to the window.</summary>
    [Bound] private float _showOffsetY = 0;

    private Rect _item = null!;
    private float _hiddenLength;
    private Box _winRect;
    private Action? _onClickAction;

    public void Init(Box winRect, Action? onClickTag)
    {
        _winRect = winRect;
        _onClickAction = onClickTag;
    }

    public IEnumerator ShowTag(float delay = 0)
    {
        if (delay > 0) yield return Wait.Seconds(delay);
        Node.SetAsLastSibling();
        _item.Node.LocalRotation = Quaternion.Identity;
        float layerHeight = Global.Canvas?.Popup.Rect.Height ?? Screen.Size.Y;
        yield return LetOut(_showOffsetY + (layerHeight - _winRect.Height) / 2, Ease.OutBack);
    }

    public IEnumerator HideTag()
    {
        yield return LetOut(_hiddenLength, Ease.InBack);
    }

    protected override void Awake()
    {
        _item = _prefab.Instantiate(Node).EnsureRect();
        var tag = _item.Node.Require<Image>("Tag");
        tag.Node.Require<Button>().Clicked += () => _onClickAction?.Invoke();
        if (_tagSprite is not null)
        {
            tag.Sprite = _tagSprite;
            tag.SetNativeSize();
        }

        if (_ropeSprite is not null) _item.Node.Require<Image>("Rope").Sprite = _ropeSprite;
        _hiddenLength = -tag.Rect.Height - SwingRoom;
        _item.SizeDelta = new Vector2(0, _hiddenLength);
    }

    protected override void Update() => _item.Node.LocalEuler = new Vector3(0, 0, SwingDegrees * (float)Math.Sin(SwingRate * Time.ExactNow));

    private Tween LetOut(float length, Ease ease)
    {
        Tween.StopAll(_item.Node);
        return _item.ResizeTo(new Vector2(0, length), MoveSeconds).Eased(ease);
    }
}
