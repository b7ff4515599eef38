namespace Tidewarden.Client;

/// <summary>Unfolds the sub-messages under a message's row. One row is open at a time.</summary>
public sealed class MessageItemClicker : Component
{
    private const float MinDropDownGoPosition_y = 10, MinHeight = 114, TweenGapPerItem = 0.05f;
    private const float HiddenPerItem = 110, FirstItem = 115, NextItem = 105, UnderTheRow = 53;

    private static MessageItemClicker? s_currentOpenItem;

    [Bound] private Template _dropDownTemplate = null!;
    [Bound] private LayoutElement _itemLayout = null!;
    [Bound] private Rect _dropDownRoot = null!;
    [Bound] private Node _arrowGO = null!;
    [Bound] private Button _background = null!;

    private MessageDropDownItem? _dropDownItem;
    private int _count;
    private bool _isShowingSubMsg;

    /// <summary>The player is reading a row's sub-messages.</summary>
    public static bool IsUnfolded => s_currentOpenItem.Alive() is { _isShowingSubMsg: true };

    public void SetupSubMsg(List<SubMessageData> subMessages)
    {
        _count = subMessages.Count;
        if (_count > 0)
        {
            _dropDownItem ??= _dropDownTemplate.Instantiate(_dropDownRoot.Node).Require<MessageDropDownItem>();
            _dropDownItem.SetupHideAction(() => SetOpen(false));
            _dropDownItem.SetItem(subMessages);
        }

        _dropDownRoot.Height = _count > 0 ? _dropDownItem!.SubItemHeight * _count + UnderTheRow : 0;
        FoldAtOnce();
    }

    protected override void Awake()
    {
        _background.Clicked += () =>
        {
            if (_count == 0) return;
            AudioPlayer.Play("UIClick.mp3");
            SetOpen(!_isShowingSubMsg);
        };
    }

    protected override void OnDisable() => FoldAtOnce();

    private void FoldAtOnce()
    {
        Tween.StopAll(this);
        _isShowingSubMsg = false;
        _itemLayout.PreferredHeight = MinHeight;
        _dropDownItem?.Node.SetActive(false);
        _arrowGO.SetActive(_count > 0);
    }

    private void SetOpen(bool open)
    {
        if (open == _isShowingSubMsg) return;
        if (open && s_currentOpenItem != this) s_currentOpenItem.Alive()?.SetOpen(false);
        if (open) s_currentOpenItem = this;
        _isShowingSubMsg = open;
        _dropDownItem!.Node.SetActive(true);
        _arrowGO.SetActive(false);

        float seconds = _count * TweenGapPerItem;
        GameStateUtils.DisableInputUntil(seconds);
        Tween.StopAll(this);
        Unfold(open ? 0 : 1);
        Tween.To(open ? 0 : 1, open ? 1 : 0, seconds, Unfold).Eased(Ease.Linear).For(this).OnComplete(open ? null : FoldAtOnce);
    }

    private void Unfold(float share)
    {
        _itemLayout.PreferredHeight = MinHeight + share * (FirstItem + NextItem * (_count - 1));
        _dropDownItem!.Rect.AnchoredPosition = new Vector2(0, MinDropDownGoPosition_y + (1 - share) * HiddenPerItem * _count);
        EventCenter.Invoke(EventNames.UpdateMessageSize, Node);
    }
}

/// <summary>The sub-messages of one row, a line each with its "Head" and its "SubMsg".</summary>
public sealed class MessageDropDownItem : Component
{
    [Bound] private Template _subItemTemplate = null!;
    [Bound] private Node _subItemRoot = null!;
    [Bound] private Button _arrow = null!;

    private Action? _onClickArrow;

    public float SubItemHeight { get; private set; }

    public void SetupHideAction(Action action) => _onClickArrow = action;

    public void SetItem(List<SubMessageData> subMessages)
    {
        while (_subItemRoot.Children.Count < subMessages.Count)
            SubItemHeight = _subItemTemplate.Instantiate(_subItemRoot).Rect!.Height;
        foreach ((int index, Node line) in _subItemRoot.Children.Index())
        {
            line.SetActive(index < subMessages.Count);
            if (!line.Active) continue;
            line.Find("Head")!.Require<Image>().Sprite = subMessages[index].IconSprite;
            line.Find("SubMsg")!.Require<Text>().Value = subMessages[index].MsgContent;
        }
    }

    protected override void Awake() => _arrow.Clicked += () => _onClickArrow?.Invoke();
}
