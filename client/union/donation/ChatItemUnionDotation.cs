namespace Tidewarden.Client;

/// <summary>An ask for a prop of an event.</summary>
public sealed class ChatItemUnionDotation : ChatItemUnionDotationBase
{
    [Bound] private Text _subKeyText = null!;
    [Bound] private RewardPreviewItem _rewardPreviewItem = null!;

    protected override string[] CountEvents { get; } =
    [
        EventNames.OnPuzzleDataBack, EventNames.OnSendPuzzleSuccess, EventNames.OnVadedIvorDataBack, EventNames.VadedIvorUpdateProp,
        EventNames.OnIndentMissionDataBack, EventNames.OnIndentMissionNumChange,
    ];

    protected override bool IsOpen => UnionUtils.IsAnyDonationEventOn();

    protected override string Content => PropertyUtils.GetPropertyNameText(Prop.PropertyKey, Prop.SubKey);

    protected override long OwnNum => PropertyUtils.GetPropOwnNum(Prop.PropertyKey, Prop.SubKey);

    protected override bool IsAllFriendSend => TradeSystemMgr.Instance.IsAllFriendSendProp(Prop.PropertyKey, Prop.SubKey);

    private RewardDetailData Prop => Extra!.PropData;

    public override void SetExtraInfo(ChatMsg message, MyChatMgr.RoomType roomType)
    {
        base.SetExtraInfo(message, roomType);
        if (Extra is null) return;
        _subKeyText.Value = $"{Prop.SubKey}";
        _rewardPreviewItem.SetItem(Prop);
    }

    protected override void OnAwake()
    {
        base.OnAwake();
        UnionManager.Instance.GetUnionModel().GetUnionInfomation().LoadDonationProps();
    }

    protected override bool IsOnline(UnionDotationExtraMsg extra) => PropertyUtils.IsPropActivityOnline(extra.PropData.PropertyKey);

    protected override void Send(UnionDotationExtraMsg extra)
    {
        string kind = extra.PropData.PropertyKey;
        TradeSystemMgr.Instance.SendProp(
            PropertyUtils.GetPropTradeType(kind), SenderId, kind, extra.PropData.SubKey, TradeSrc.UnionDotation, OnAnswer,
            TradeSrc.UnionDotation, extra.MsgIdText);

        void OnAnswer(bool isSuccess, int code, int contribution) => OnSent(extra, isSuccess, code, contribution);
    }
}
