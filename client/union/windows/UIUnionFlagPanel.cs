namespace Tidewarden.Client;

/// <summary>The crests that a union can have.</summary>
public sealed class UIUnionFlagPanel : UIWin
{
    [Bound] private Template _prefabFlagItem = null!;
    [Bound] private Node _flagContainer = null!;
    [Bound] private Button _closeBtn = null!;

    private UIUnionFlagItem? _currentSelectFlagItem;

    protected override void OnAwake()
    {
        _closeBtn.Clicked += CloseWithoutParam;
        for (int i = 0; i < Config.UnionFlagCount; i++)
        {
            var item = _prefabFlagItem.Instantiate<UIUnionFlagItem>(_flagContainer);
            item.Node.Name = $"{i}";
            item.Init(i + 1, OnChosen);
        }
    }

    private void OnChosen(UIUnionFlagItem item)
    {
        if (_currentSelectFlagItem != item) _currentSelectFlagItem?.Hide();
        _currentSelectFlagItem = item;
        Close();
    }
}

public sealed class UIUnionFlagItem : Component
{
    [Bound] private Image _flagImage = null!;
    [Bound] private Node _flagBg = null!;
    [Bound] private Button _selfBtn = null!;

    private int _flagIndex = 1;
    private Action<UIUnionFlagItem>? _clickItemCallBack;

    public void Init(int flag, Action<UIUnionFlagItem> clicked)
    {
        _flagIndex = flag;
        _clickItemCallBack = clicked;
        _flagImage.Sprite = Global.GetUnionFlag(flag);
        Hide();
    }

    public void Hide() => _flagBg.SetActive(false);

    protected override void Awake()
    {
        _selfBtn.Clicked += () =>
        {
            _flagBg.SetActive(true);
            EventCenter.Invoke(EventNames.UnionFlagChange, _flagIndex);
            _clickItemCallBack?.Invoke(this);
        };
    }
}
