namespace Tidewarden.Client;

/// <summary>Invitations and their rewards.</summary>
public sealed class InviteMgr : ComponentSingleton<InviteMgr>;
