namespace Tidewarden.Client;

/// <summary>The friends on one island: a pile of heads that fans out, and a bubble with the name and stars of one of them.</summary>
public sealed class UIMapAerialViewFriendHead : Component
{
    public const float InfoRootScaleStart = 0.4f, HeadItemWidth = 110;
    public const int MaxHeadIconItemCount = 3;

    private const float FanSeconds = 0.15f;
    private const int NameWidth = 6;

    [Bound] private UIMapAerialViewFriendHeadIconItem _headIconItemTemplete = null!;
    [Bound] private Node _objExpandArrow = null!;
    [Bound] private Node _objFriendInfoRoot = null!;
    [Bound] private Text _textFriendName = null!;
    [Bound] private Text _textFriendStar = null!;
    [Bound] private Rect _raycastBlocker = null!;
    [Bound] private Vector3 _vecIslandFollowPosOffsetStart = Vector3.Zero;
    [Bound] private Vector3 _vecIslandFollowPosOffsetTarget = new(0, 60, 0);
    [Bound] private Vector3 _defaultScale = new(0.65f, 0.65f, 1);

    private UIMapAerialViewFriendHeadIconItem[] _headObjectArr = [];
    private MapIslandItemFriend[] _currentFriendDatas = [];
    private Node? _targetTransformToFollow;
    private Vector3 _vecIslandFollowPosOffset;
    private Tween? _currentTweenSequence, _infoRootTween, _emergeOrHideTweener;
    private int _currentFriendIndex;
    private float _emerged;
    private bool _expanded, _friendInfoShowing, _currentShowing;

    /// <summary>With the island's id and the head's index.</summary>
    public event Action<int, int>? OnHeadIconItemClickEvent;

    public int CurrentShowingIslandId { get; set; } = -1;

    private int Count => _currentFriendDatas.Length;

    private int Shown => Math.Min(Count, MaxHeadIconItemCount);

    public void RefreshFriendData(int islandId, MapIslandItemFriend[]? friendDatas)
    {
        _currentFriendDatas = friendDatas ?? [];
        for (int i = 0; i < Shown; i++)
            _headObjectArr[i].RefreshData(FriendMgr.Instance.GetFriendByUid(_currentFriendDatas[i].uid));
        Node.SetActive(Count > 0);
        if (Count == 0) return;

        if (Count == 1) Expand(true);
        else Shrink(true);
        if (islandId < 1 || islandId == CurrentShowingIslandId) return;
        CurrentShowingIslandId = islandId;
        PlayEmergeAnimation();
    }

    public void OnHeadIconItemClick(int index)
    {
        OnFriendHeadClick(index);
        OnHeadIconItemClickEvent?.Invoke(CurrentShowingIslandId, index);
    }

    public void OnFriendHeadClick(int index)
    {
        Node.SetAsLastSibling();
        if (!_expanded) Expand(false);
        else if (_friendInfoShowing && index == _currentFriendIndex) HideFriendInfo();
        else if (index >= 0 && index < Shown) ShowFriend(index);
    }

    public void Expand(bool directly)
    {
        SetExpanded(expanded: true, Count);
        ShowHeads(Shown, withArrow: false);
        if (!directly)
        {
            _currentTweenSequence = Fan(ExpandedPlace);
            return;
        }

        for (int i = 0; i < Shown; i++) ResetHeadIconItemPos(_headObjectArr[i], ExpandedPlace(i));
    }

    public void Shrink(bool directly)
    {
        SetExpanded(expanded: false, Math.Min(Count, 1));
        if (!directly)
        {
            _currentTweenSequence = Fan(static _ => Vector3.Zero).OnComplete(() => ShowHeads(1, withArrow: true));
            return;
        }

        foreach (UIMapAerialViewFriendHeadIconItem head in _headObjectArr) ResetHeadIconItemPos(head, Vector3.Zero);
        ShowHeads(1, withArrow: true);
    }

    public void ShowOrHideFriendInfo(bool isShow)
    {
        _friendInfoShowing = isShow;
        if (isShow) _objFriendInfoRoot.SetActive(true);
        _infoRootTween?.Stop();
        float scale = isShow ? 0.7f : 0;
        _infoRootTween = _objFriendInfoRoot.ScaleTo(new Vector3(scale, scale, 1), 0.1f).Eased(Ease.Linear)
            .OnComplete(() => _objFriendInfoRoot.SetActive(isShow));
    }

    public void HideFriendInfo() => ShowOrHideFriendInfo(false);

    public void HideTempPopupUis()
    {
        if (_objFriendInfoRoot.Active) HideFriendInfo();
        if (_expanded && Count != 1) Shrink(false);
    }

    public void ShowOrHide(bool visible)
    {
        if (visible == _currentShowing) return;
        if (visible) PlayEmergeAnimation();
        else PlayHideAnimation();
    }

    public void PlayEmergeAnimation()
    {
        _currentShowing = true;
        Grow(0);
        KillEmergeOrHideTweener();
        _emergeOrHideTweener = Tween.To(0, 1, 0.3f, share =>
        {
            Grow(share);
            _vecIslandFollowPosOffset = Vector3.Lerp(_vecIslandFollowPosOffsetStart, _vecIslandFollowPosOffsetTarget, share);
        }).Delayed(Chance.Show.Range(0.1f, 0.6f)).For(this);
    }

    public void PlayHideAnimation()
    {
        _currentShowing = false;
        KillEmergeOrHideTweener();
        _emergeOrHideTweener = Tween.To(_emerged, 0, 0.15f, Grow).Delayed(Chance.Show.Range(0.05f, 0.25f)).For(this);
    }

    public void KillEmergeOrHideTweener() => _emergeOrHideTweener?.Stop();

    public void KillLastTween() => _currentTweenSequence?.Stop();

    public void SetTransparent(bool transparent) => Node.Get<CanvasGroup>()?.Alpha = transparent ? 0.5f : 1;

    public void FollowTarget(Node? node) => _targetTransformToFollow = node;

    /// <param name="forward">The last head lies on top, not the first.</param>
    public void ResetSiblingMode(bool forward)
    {
        foreach (UIMapAerialViewFriendHeadIconItem head in forward ? Enumerable.Reverse(_headObjectArr) : _headObjectArr)
            head.Node.SetAsFirstSibling();
    }

    public void ResetRaycastBlockerSize(int itemCount) => _raycastBlocker.Size = new Vector2(itemCount, 1) * HeadItemWidth;

    protected override void Awake()
    {
        _headIconItemTemplete.Node.SetActive(false);
        MapUtil.DuplicateComponentToArray(out _headObjectArr, MaxHeadIconItemCount, _headIconItemTemplete, "FriendHeadIcon#", (index, head) =>
        {
            head.SetIndex(index);
            head.OnButtonClick = OnHeadIconItemClick;
        });
        ResetSiblingMode(false);
        _objFriendInfoRoot.LocalScale = new Vector3(InfoRootScaleStart, InfoRootScaleStart, 1);
        _objFriendInfoRoot.SetActive(false);
        _objExpandArrow.LocalScale = _defaultScale;
        _objExpandArrow.ScaleTo(1.2f, 0.4f).Endless(Loop.Yoyo);
    }

    protected override void LateUpdate()
    {
        if (_targetTransformToFollow.Alive() is { } label)
            Node.LocalPosition = Node.Parent!.ToLocal(label.Position) + _vecIslandFollowPosOffset;
    }

    private static void ResetHeadIconItemPos(UIMapAerialViewFriendHeadIconItem item, Vector3 posItemOffset) =>
        item.Node.LocalPosition = posItemOffset;

    private Vector3 ExpandedPlace(int index) => new((index - (Count - 1) / 2f) * HeadItemWidth, 0, 0);

    private void Grow(float share)
    {
        _emerged = share;
        Node.LocalScale = _defaultScale * Math.Max(share, 0.0001f);
    }

    private void SetExpanded(bool expanded, int headsWide)
    {
        HideFriendInfo();
        KillLastTween();
        _expanded = expanded;
        ResetRaycastBlockerSize(headsWide);
    }

    private void ShowHeads(int count, bool withArrow)
    {
        for (int i = 0; i < _headObjectArr.Length; i++) _headObjectArr[i].Node.SetActive(i < count);
        _objExpandArrow.SetActive(withArrow);
    }

    /// <summary>Three heads are dealt out and gathered by way of the right end, like cards.</summary>
    private Tween Fan(Func<int, Vector3> placeOf)
    {
        Sequence fan = Tween.Sequence();
        bool swings = Count == MaxHeadIconItemCount;
        for (int i = 0; i < Shown; i++)
        {
            Node head = _headObjectArr[i].Node;
            if (swings) fan.Insert(0, head.MoveLocalTo(ExpandedPlace(Count - 1), FanSeconds).Eased(Ease.Linear));
            fan.Insert(swings ? FanSeconds : 0, head.MoveLocalTo(placeOf(i), FanSeconds).Eased(Ease.Linear));
        }

        return fan.For(this);
    }

    private void ShowFriend(int index)
    {
        _currentFriendIndex = index;
        Rect bubble = _objFriendInfoRoot.Rect!;
        bubble.AnchoredPosition = bubble.AnchoredPosition with { X = _headObjectArr[index].Rect.AnchoredPosition.X };
        _textFriendName.Value = Utils.ShortenNick(FriendMgr.Instance.GetFriendByUid(_currentFriendDatas[index].uid).Name, NameWidth);
        _textFriendStar.Value = $"{_currentFriendDatas[index].star}";
        ShowOrHideFriendInfo(true);
    }
}
