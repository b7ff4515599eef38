namespace Tidewarden.Client;

/// <summary>Attacks on other players' islands.</summary>
public sealed class AttackMgr : ComponentSingleton<AttackMgr>;
