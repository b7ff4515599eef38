namespace Tidewarden.Client;

/// <summary>The scratch card event.</summary>
public sealed class ScratchCardMgr : ComponentSingleton<ScratchCardMgr>
{
    /// <summary>The player's cards are known.</summary>
    public bool IsDataUpdated { get; internal set; }

    /// <summary>A routine that ends when the cards are known, or cannot be had.</summary>
    public IEnumerator FreshDataAndUI()
    {
        yield break;
    }
}
