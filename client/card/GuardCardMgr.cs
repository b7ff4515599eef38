namespace Tidewarden.Client;

/// <summary>The card collection.</summary>
public sealed class GuardCardMgr : ComponentSingleton<GuardCardMgr>
{
    public void CheckTriggerGuide()
    {
    }

    [Push("guardCard")]
    private static IEnumerator OnReceiveFriendCard(JsonObject push) => UIInform.Show(new InformDataGuardCard(push));
}
