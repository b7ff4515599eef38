namespace Tidewarden.Client;

/// <summary>The union's chat group, for those who are in it. They can invite the other members, and the chief can unbind the group.</summary>
public sealed class UIUnionGroupMessagePanel : UIWin
{
    [Bound] private Image _flagImage = null!;
    [Bound] private Text _nameText = null!, _membersText = null!;
    [Bound] private Button _closeBtn = null!, _inviteBtn = null!, _unBindBtn = null!;

    protected override void OnAwake()
    {
        _closeBtn.Clicked += CloseWithoutParam;
        _inviteBtn.Clicked += () =>
        {
            AdditionalChatMgr.Instance.SendUnionGroup(MyChatMgr.RoomType.Union);
            CloseWithoutParam();
        };
        _unBindBtn.Clicked += () => UnionGroupMgr.Instance.ShowConfirmUnBindUI(confirmed =>
        {
            if (confirmed) UnionGroupMgr.Instance.UnBindRequest(OnUnBound);
        });
    }

    protected override void OnOpen(object? openParams)
    {
        UnionInfoData union = UnionData.Instance.MyData;
        _flagImage.Sprite = Global.GetUnionFlag(union.Flag);
        _nameText.Value = union.Name;
        _membersText.Value = Language.GetText("UnionGroup.members", (openParams as GroupResult)?.openIdList.Split(',').Length ?? 0);
        _unBindBtn.Node.SetActive(UnionData.Instance.IsMemberType(UnionMemberType.Chief));
    }

    [WindowSample(WinID.UIUnionGroupMessagePanel)]
    private static GroupResult Sample() => new() { openIdList = "p1,p2,p3,p4,p5,p6,p7" };

    private void OnUnBound(JsonObject? reply)
    {
        if (reply is null) return;
        EventCenter.Invoke(EventNames.UnionGroupRewardUpdate);
        if (IsOpened) CloseWithoutParam();
    }
}
