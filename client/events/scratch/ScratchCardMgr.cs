namespace Tidewarden.Client;

/// <summary>The scratch card event.</summary>
public sealed class ScratchCardMgr : ComponentSingleton<ScratchCardMgr>
{
    /// <summary>The player's cards are known.</summary>
    public bool IsDataUpdated { get; internal set; }

    /// <summary>Null until it has come.</summary>
    public ScratchCardData? Data { get; internal set; }

    /// <summary>A routine that ends when the cards are known, or cannot be had.</summary>
    public IEnumerator FreshDataAndUI()
    {
        yield break;
    }
}

public sealed class ScratchCardData
{
    /// <summary>The credits that a result of the wheel earns, by its type.</summary>
    public Dictionary<string, int> eventCfg { get; } = [];
}
