namespace Tidewarden.Client;

/// <summary>The player's menu: who they are and what they own, and an entry for each of its functions.</summary>
public sealed class UIMenu : UIWin
{
    private const int NameWidth = 6;

    [Bound] private MenuFunctionItem _itemPrefab = null!;
    [Bound] private Node _headNoticeGO = null!;
    [Bound] private Text _starText = null!, _moneyText = null!, _energyText = null!, _diamondText = null!;
    [Bound] private PlayerInfoUI _nameInfoUtils = null!;
    [Bound] private PrivilegeIcons _privilegeInfo = null!;
    [Bound] private SpriteCache _iconCache = null!;
    [Bound] private Button _userInfoButton = null!, _showCardButton = null!;

    private readonly List<MenuFunctionItem> _itemList = [];

    protected override void OnAwake()
    {
        _userInfoButton.Clicked += () => OnBtnClickHandle(ReportEntranceClickModuleID.MenuHead);
        _showCardButton.Clicked += () => OnBtnClickHandle(ReportEntranceClickModuleID.MenuEdit);
        foreach (MenuFunctionData entry in GameGeneralMiniLogicMgr.Instance.GetMenuFucData())
        {
            _itemList.Add(_itemPrefab.Node.Copy(_itemPrefab.Node.Parent).Require<MenuFunctionItem>());
            _itemList[^1].InitItem(entry, _iconCache);
        }
    }

    protected override void OnOpen(object? openParams)
    {
        Listeners.On(EventNames.UpdateNoticeNum, RefreshStatus);
        UserData player = Global.userData;
        foreach (UserPropertyData shown in (UserPropertyData[])[player.Star, player.Money, player.Diamond, player.Energy])
            Listeners.On(shown.changeValueEventName, ShowAmounts);
        RefreshStatus();
        SetUserInfo();

        // A letter that has lapsed is gone, and no push tells of that.
        MessageCenterMgr.Instance.Run(MessageCenterMgr.Instance.RequestData(auto: true));
    }

    private void RefreshStatus()
    {
        _headNoticeGO.SetActive(UserCardMgr.Instance.ShowNewHeadFrameRedPoint);
        foreach (MenuFunctionItem item in _itemList) item.RefreshStatus();
    }

    private void SetUserInfo()
    {
        ShowAmounts();
        _nameInfoUtils.Init(Global.userData.BaseData, NameWidth);
        _privilegeInfo.RefreshStatus();
    }

    private void ShowAmounts()
    {
        UserData player = Global.userData;
        _starText.Value = player.Star.ValueText;
        _moneyText.Value = player.Money.ValueText;
        _diamondText.Value = player.Diamond.ValueText;
        _energyText.Value = Utils.FormatNum(player.Energy.Value);
    }

    private void OnBtnClickHandle(ReportEntranceClickModuleID id)
    {
        ActivityDataFactory.ReportEntranceClick(ActivityPosition.Custom, id);
        Close();
        GameStateUtils.DisableInputUntil(UIManager.Instance.OpenWin(WinID.UIUserInfoCard));
    }
}
