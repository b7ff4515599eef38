namespace Tidewarden.Client;

/// <summary>The player's pets.</summary>
public sealed class PetMgr : ComponentSingleton<PetMgr>;
