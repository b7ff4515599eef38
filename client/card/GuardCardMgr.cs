namespace Tidewarden.Client;

/// <summary>The card collection.</summary>
public sealed class GuardCardMgr : ComponentSingleton<GuardCardMgr>
{
    public void CheckTriggerGuide()
    {
    }
}
