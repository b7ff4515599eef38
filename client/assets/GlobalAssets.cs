namespace Tidewarden.Client;

/// <summary>What the whole game shares for the whole run.</summary>
public sealed class GlobalAssets;
