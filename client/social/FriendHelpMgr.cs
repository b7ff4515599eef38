namespace Tidewarden.Client;

/// <summary>Help that friends give on the wheel.</summary>
public sealed class FriendHelpMgr : ComponentSingleton<FriendHelpMgr>
{
    public void ReadyForHelp(JsonNode? data, int multiple)
    {
    }

    public void StartHelp()
    {
    }
}
