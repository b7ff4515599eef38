namespace Tidewarden.Client;

/// <summary>Opens the union's chat group on the social platform, or lets a member join it: then the open parameter is true.</summary>
public sealed class UIUnionCreateGroupPanel : UIWin
{
    [Bound] private Text _descText = null!, _confirmText = null!;
    [Bound] private Button _closeBtn = null!, _confirmBtn = null!;

    private bool _isJoin;

    private static UnionGroupMgr Mgr => UnionGroupMgr.Instance;

    protected override void OnAwake()
    {
        _closeBtn.Clicked += CloseWithoutParam;
        _confirmBtn.Clicked += () => GameStateUtils.ActiveLoadingUntil(_isJoin
            ? UnionGroupMgr.AskPlatform(SocialPaths.JoinGroup, Mgr.GroupData.GroupId, OnJoined)
            : UnionGroupMgr.AskPlatform(SocialPaths.OpenGroup, UnionData.Instance.MyData.Name, OnCreated));
    }

    protected override void OnOpen(object? openParams)
    {
        _isJoin = openParams is true;
        _descText.Value = _isJoin
            ? Language.GetText("UnionGroup.mssage.msg", Text.Literal(UnionData.Instance.MyData.Name))
            : Language.GetText("UnionGroup.create.desc");
        _confirmText.Value = Language.GetText(_isJoin ? "UI.union.join" : "union.sign.open");
    }

    private void OnJoined(GroupResult result)
    {
        Mgr.OpenUIUnionCreateGroupPanelCallBack(result);
        CloseWithoutParam();
        UIManager.Open(WinID.UIUnionGroupMessagePanel, result);
    }

    private void OnCreated(GroupResult result)
    {
        Mgr.BindRequest(result.GroupId!, reply =>
        {
            if (reply is null) return;
            Mgr.GroupData.SetCreatFinish(result.GroupId!);
            Mgr.OpenUIUnionCreateGroupPanelCallBack(result);
            AdditionalChatMgr.Instance.SendUnionGroup(MyChatMgr.RoomType.Union);
            if (IsOpened) CloseWithoutParam();
        });
    }
}
