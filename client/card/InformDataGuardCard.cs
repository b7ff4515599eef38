namespace Tidewarden.Client;

/// <summary>The notice that a friend has sent a card.</summary>
public sealed class InformDataGuardCard : FriendNotice
{
    public InformDataGuardCard(JsonNode? push)
        : base(HandleType.GuardCard, push.GetInt("fuid"), push, FriendMgr.Instance.HasFriendExceptUnion(push.GetInt("fuid"))) =>
        Content = Language.GetText("LBSRV.TipsNew.ReceiveGuardCard", PlaceholderName);

    /// <summary>The card may have completed a group.</summary>
    public override void OnClickConfirm()
    {
        base.OnClickConfirm();
        CoroutineProxy.Start(GuardCardMgr.Instance.CheckAndGetCompleteReward());
    }
}
