namespace Tidewarden.Client;

/// <summary>An announcement's row: a title and a picture, under which its numbered paragraphs unfold. One row is open at a time.</summary>
public sealed class NoticeBoardItem : Component
{
    private const float FirstRowDelay = 0.1f, FoldSeconds = 0.3f;

    private static NoticeBoardItem? s_currentItem;

    [Bound] private LayoutElement _layoutElement = null!;
    [Bound] private Text _titleText = null!;
    [Bound] private UICdnImage _insetImage = null!;
    [Bound] private Node _normalInsetImage = null!, _outButton = null!, _arrowUpDrop = null!, _arrowDownDrop = null!;
    [Bound] private Rect _mask = null!, _dropDownRect = null!, _contentRectTrans = null!;

    /// <summary>Each of them folds and unfolds the row.</summary>
    [Bound] private Button[] _buttons = [];

    private Action<Node>? _itemSizeChangedAction;
    private float _originHeight, _buttonHeight, _openShare;
    private Vector2 _insetSize;
    private bool _isShowingContent;

    public void SetItem(NoticeBoardData data, Action<Node> onSizeChanged, bool isFirst)
    {
        Tween.StopAll(this);
        _itemSizeChangedAction = null;
        _isShowingContent = false;
        Unfold(0);
        ShowArrows();
        _titleText.Value = data.Title;
        _itemSizeChangedAction = onSizeChanged;
        _normalInsetImage.SetActive(false);
        _insetImage.SetDownloadCompleteCallback(SetInsetImage);
        _insetImage.Url = data.InsetUrl;
        SetupDescription(data.descList);
        if (isFirst) Tween.After(FirstRowDelay, ShowContent).For(this);
    }

    public void ShowContent()
    {
        if (s_currentItem != this) s_currentItem.Alive()?.HideContent();
        s_currentItem = this;
        ChangeContentVisiable(true);
    }

    public void HideContent()
    {
        if (_isShowingContent) ChangeContentVisiable(false);
    }

    protected override void Awake()
    {
        _originHeight = _layoutElement.PreferredHeight;
        _buttonHeight = _mask.Height;
        _insetSize = _insetImage.Rect.Size;
        foreach (Button button in _buttons) button.Clicked += HandleContent;
    }

    private void HandleContent()
    {
        if (_isShowingContent) HideContent();
        else ShowContent();
    }

    private void SetInsetImage(bool downloaded)
    {
        _insetImage.Rect.Size = _insetSize;
        _normalInsetImage.SetActive(!downloaded);
    }

    private void SetupDescription(IReadOnlyList<string> paragraphs)
    {
        Node content = _contentRectTrans.Node;
        while (content.Children.Count < paragraphs.Count) content.Children[0].Copy(content);
        foreach ((int index, Node row) in content.Children.Index())
        {
            row.SetActive(index < paragraphs.Count);
            if (row.Active)
            {
                row.Require<Text>().Value = paragraphs[index];
                row.Find("Order/Num")!.Require<Text>().Value = $"{index + 1}";
            }
        }
    }

    private void ChangeContentVisiable(bool show)
    {
        _isShowingContent = show;
        _outButton.SetActive(false);
        _dropDownRect.Node.SetActive(true);
        Layout.RebuildNow(_contentRectTrans.Node);
        Tween.StopAll(this);
        Tween.To(_openShare, show ? 1 : 0, FoldSeconds, Unfold).For(this).OnComplete(ShowArrows);
    }

    private void Unfold(float share)
    {
        _openShare = share;
        float more = share * _contentRectTrans.Height;
        _mask.Height = _buttonHeight + more;
        _dropDownRect.AnchoredPosition = new Vector2(0, -_mask.Height);
        _layoutElement.PreferredHeight = _originHeight + more;
        _itemSizeChangedAction?.Invoke(Node);
    }

    private void ShowArrows()
    {
        _arrowUpDrop.SetActive(_isShowingContent);
        _arrowDownDrop.SetActive(!_isShowingContent);
        _dropDownRect.Node.SetActive(_isShowingContent);
        _outButton.SetActive(!_isShowingContent);
    }
}
