namespace Tidewarden.Client;

/// <summary>The page of the union's targets.</summary>
public sealed class UIUnionTargetPanel : TabSelectItem;
