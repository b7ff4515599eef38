namespace Tidewarden.Client;

/// <summary>Energy that friends send each other.</summary>
public sealed class FriendSendEnergyMgr : ComponentSingleton<FriendSendEnergyMgr>;
