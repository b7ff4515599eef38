namespace Tidewarden.Client;

/// <summary>The season pass.</summary>
public sealed class PassMgr : ComponentSingleton<PassMgr>;
