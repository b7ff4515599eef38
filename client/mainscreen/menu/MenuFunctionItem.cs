namespace Tidewarden.Client;

/// <summary>One entry in the menu's window.</summary>
public sealed class MenuFunctionItem : Component, IPointerEnterHandler, IPointerExitHandler
{
    private const float PointedScale = 0.9f;

    [Bound] private Button _button = null!;
    [Bound] private Image _iconImage = null!;
    [Bound] private Text _nameText = null!;
    [Bound] private Node _notice = null!;

    private MenuFunctionData _data = null!;

    public void InitItem(MenuFunctionData data, SpriteCache iconCache)
    {
        _data = data;
        Node.Name = data.Type;
        _iconImage.Sprite = iconCache.Get(data.Type) ?? _iconImage.Sprite;
        _nameText.Value = Language.GetText($"UI.menu.{data.Type}");
        RefreshStatus();
        data.ProcessItemOnCreate(Node);
    }

    /// <returns>Whether it shows a notice.</returns>
    public bool RefreshStatus()
    {
        Node.SetActive(_data.IsShow());
        return Node.Active && _data.SetupNotice(notice => _notice.SetActive(notice.isShowNumNotice || notice.isShowSpecialNotice));
    }

    public void OnPointerEnter(PointerEvent pointer) => _nameText.Node.LocalScale = new Vector3(PointedScale);

    public void OnPointerExit(PointerEvent pointer) => _nameText.Node.LocalScale = Vector3.One;

    protected override void OnDisable() => _nameText.Node.LocalScale = Vector3.One;

    protected override void Awake()
    {
        _button.Clicked += () =>
        {
            UIManager.Instance.CloseWin(WinID.UIMenu);
            ActivityDataFactory.ReportEntranceClick(ActivityPosition.Menu, _data.ClickModuleID);
            GameStateUtils.DisableInputUntil(_data.OnClick());
        };
    }
}
