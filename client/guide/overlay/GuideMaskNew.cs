namespace Tidewarden.Client;

/// <summary>Four dark panels around a hole that follows a target. While it is switched on they catch the pointer, however faint.</summary>
public sealed class GuideMaskNew : Component
{
    public const float duration = 0.5f, minAlpha = 0.01f, maxAplha = 0.6f;

    /// <summary>In points. A smaller hole is easily missed.</summary>
    private const float SmallestHole = 80;

    [Bound] public Rect top = null!, bottom = null!, right = null!, left = null!;

    /// <summary>The hole.</summary>
    [Bound] public Rect clickArea = null!;

    /// <summary>The picture that rounds the hole off.</summary>
    [Bound] public Rect clickAreaChild = null!;
    [Bound] public float clickAreaChildImageHeight = 190;

    /// <summary>Takes the top panel's place when a second hole is needed.</summary>
    [Bound] private GuideMaskNew? topMask;
    [Bound] private Rect? maskNormalTop;

    /// <summary>The rounded box, then the ellipse.</summary>
    [Bound] private List<Sprite> _clickAreaImageSpriteList = [];

    private Vector2 totalSize, clickSize, clickAnchoredPosition;
    private GuideTarget? mTarget;

    public GuideTarget? target
    {
        get => mTarget;
        set
        {
            if (value == mTarget) return;
            clickArea.AnchoredPosition = clickArea.Size = Vector2.Zero;
            mTarget = value;
        }
    }

    public bool sliced
    {
        set => clickAreaImage.Mode = value ? ImageMode.Sliced : ImageMode.Stretched;
    }

    /// <summary>On the screen; empty without a target.</summary>
    public Box Hole => new(clickArea.Node.Position.XY() - clickArea.Size / 2, clickArea.Size);

    private Image clickAreaImage => field ??= clickAreaChild.Node.Require<Image>();

    private CanvasGroup canvasGroup => field ??= Node.Require<CanvasGroup>();

    public void Show(bool animation, GuideTargetID key)
    {
        ShowMaskTarget(key);
        Tween.StopAll(canvasGroup);
        if (animation) canvasGroup.FadeTo(maxAplha, duration);
        else canvasGroup.Alpha = maxAplha;
    }

    public void Hide(bool animation)
    {
        target = null;
        Tween.StopAll(canvasGroup);
        if (animation) canvasGroup.FadeTo(minAlpha, duration).OnComplete(Deactive);
        else Deactive();
    }

    public void ShowMaskTarget(GuideTargetID key)
    {
        target = GuideMgr.Instance.GetTarget(key);
        SetClickAreaImage();
    }

    /// <summary>With true, the hole's picture catches the pointer: what is seen through the hole can then not be pressed.</summary>
    public void SetCanClick(bool canClick) => clickAreaImage.CatchesPointer = canClick;

    public void SetTopMaskActive(bool value, GuideTargetID key)
    {
        if (topMask is null || maskNormalTop is null) return;
        if (key != GuideTargetID.None) topMask.ShowMaskTarget(key);
        top = value ? topMask.Rect : maskNormalTop;
        topMask.Node.SetActive(value);
        maskNormalTop.Node.SetActive(!value);
        if (!value) Hide(false);
        SetClickAreaImage();
        Reposition();
    }

    public void ActiveMask() => canvasGroup.Alpha = minAlpha;

    public void SetShow() => ActiveMask();

    public void ExitMask() => canvasGroup.Alpha = 0;

    public void SetClickAreaImage()
    {
        if (mTarget is not null) clickAreaImage.Sprite = _clickAreaImageSpriteList[mTarget.maskImageType ? 0 : 1];
    }

    /// <summary>Lays the panels around the hole, in whole points, or a seam would show between them.</summary>
    public void Reposition()
    {
        totalSize = Rect.Size;
        clickSize = Vector2.Round(clickArea.Size);
        clickAnchoredPosition = Vector2.Round(clickArea.AnchoredPosition);
        clickArea.Size = clickSize;
        clickArea.AnchoredPosition = clickAnchoredPosition;
        float width = totalSize.X;
        float height = totalSize.Y;
        float w = clickSize.X;
        float h = clickSize.Y;
        (float x, float y) = (clickAnchoredPosition.X, clickAnchoredPosition.Y);

        // Without a hole of its own this mask leaves the whole screen to the second mask, whose panels would otherwise overlap its own.
        if (h == 0 && top == topMask?.Rect) y = -height / 2;

        // The frame of a flat hole is made smaller as a whole, so that its corners stay round.
        float scale = h > 0 && h < clickAreaChildImageHeight && w > h ? h / clickAreaChildImageHeight : 1;
        clickAreaChild.AnchoredPosition = default;
        clickAreaChild.Size = clickSize / scale;
        clickAreaChild.Node.LocalScale = new Vector3(scale);

        float above = height / 2 - y - h / 2;
        float below = height / 2 + y - h / 2;
        float after = width / 2 - x - w / 2;
        float before = width / 2 + x - w / 2;
        Place(top, width, above, 0, (height - above) / 2);
        Place(bottom, width, below, 0, -(height - below) / 2);
        Place(right, after, h, (width - after) / 2, y);
        Place(left, before, h, -(width - before) / 2, y);
    }

    /// <summary>Lays the hole over where its target is now.</summary>
    internal void Follow()
    {
        if (mTarget is not { transform.IsDestroyed: false } followed) return;
        sliced = followed.maskImageType;
        Box seen = followed.Area;
        clickArea.Size = Vector2.Round(Vector2.Max(seen.Size * followed.scale, new Vector2(SmallestHole)) / clickArea.Node.WorldScale.XY());
        clickArea.AnchoredPosition = Vector2.Round(Node.ToLocal((seen.Center + followed.screenOffset).WithZ()).XY());
    }

    protected override void Start() => Reposition();

    protected override void LateUpdate()
    {
        Follow();
        if (totalSize != Rect.Size || clickSize != clickArea.Size || clickAnchoredPosition != clickArea.AnchoredPosition)
            Reposition();
    }

    protected override void OnDisable() => target = null;

    private static void Place(Rect panel, float width, float height, float x, float y)
    {
        GuideMaskNew? nested = panel.Node.Get<GuideMaskNew>();
        Vector3 hole = nested?.clickArea.Node.Position ?? default;
        panel.Size = new Vector2(width, height);
        panel.AnchoredPosition = new Vector2(x, y);
        if (nested is null) return;
        nested.clickArea.Node.Position = hole;
        nested.Reposition();
    }

    private void Deactive() => canvasGroup.Alpha = minAlpha;
}
