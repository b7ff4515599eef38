namespace Tidewarden.Client;

/// <summary>The chat.</summary>
public sealed class MyChatMgr : ComponentSingleton<MyChatMgr>
{
    /// <summary>True for female.</summary>
    public bool Sex { get; private set; } = true;

    public void Init(JsonNode? chat) => Sex = chat.GetString("sex") != "m";
}
