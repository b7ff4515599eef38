namespace Tidewarden.Client;

/// <summary>The player's menu. So far it has the player's name, the entries, and the way out.</summary>
public sealed class UIMenu : UIWin
{
    [Bound] private HeadImage _head = null!;
    [Bound] private Text _nameText = null!;
    [Bound] private Text _idText = null!;
    [Bound] private Button _leaveButton = null!;
    [Bound] private MenuFunctionItem _itemPrefab = null!;
    [Bound] private SpriteCache _iconCache = null!;

    private readonly List<MenuFunctionItem> _itemList = [];

    protected override void OnAwake()
    {
        foreach (MenuFunctionData entry in GameGeneralMiniLogicMgr.Instance.GetMenuFucData())
        {
            _itemList.Add(_itemPrefab.Node.Copy(_itemPrefab.Node.Parent).Require<MenuFunctionItem>());
            _itemList[^1].InitItem(entry, _iconCache);
        }

        _leaveButton.Clicked += () =>
        {
            Close();
            GameGeneralMiniLogicMgr.Instance.ShowQuitPanel(QuitSource.Setting);
        };
    }

    protected override void OnOpen(object? openParams)
    {
        UserData player = Global.userData;
        _head.SetHead(player.BaseData.HeadUrl);
        _nameText.Value = player.Nick;
        _idText.Value = Language.GetText("Menu.id", player.uid);
        foreach (MenuFunctionItem item in _itemList) item.RefreshStatus();
    }
}
