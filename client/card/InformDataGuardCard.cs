namespace Tidewarden.Client;

/// <summary>The notice that a friend has sent a card.</summary>
public sealed class InformDataGuardCard : FriendNotice
{
    public InformDataGuardCard(JsonNode? push) : base(HandleType.GuardCard, push.GetInt("fuid"), push, isFriend: true) =>
        Content = Language.GetText("LBSRV.TipsNew.ReceiveGuardCard", PlaceholderName);
}
