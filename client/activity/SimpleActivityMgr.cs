namespace Tidewarden.Client;

/// <summary>Activities that need no manager of their own.</summary>
public sealed class SimpleActivityMgr : ComponentSingleton<SimpleActivityMgr>
{
    internal Dictionary<int, LuckyBoxConfig> LuckyBoxes { get; } = [];

    /// <summary>Null until the server has said what the box holds.</summary>
    public LuckyBoxConfig? GetLuckyBoxConfig(int boxId) => LuckyBoxes.GetValueOrDefault(boxId);
}
