namespace Tidewarden.Client;

/// <summary>What stopped an attack.</summary>
public enum AttackDefendType { None, ShieldDefend, TurtleDefend, MiniShieldDefend, ExtraShieldDefend }
