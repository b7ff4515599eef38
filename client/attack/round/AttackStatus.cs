namespace Tidewarden.Client;

/// <summary>How far an attack has come.</summary>
public enum AttackStatus { Inactive, Prepare, Ready, Shooting, Flying, FlyComplete, Shooted, Backing }
