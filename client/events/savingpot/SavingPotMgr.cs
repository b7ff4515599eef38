namespace Tidewarden.Client;

/// <summary>The saving pot.</summary>
public sealed class SavingPotMgr : ComponentSingleton<SavingPotMgr>;
