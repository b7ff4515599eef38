namespace Tidewarden.Client;

/// <summary>Runs an attack.</summary>
public sealed class AttackController : ComponentSingleton<AttackController>
{
    /// <summary>Prepares the round of a spin's result; false when that names no target.</summary>
    public bool Initialize(JsonNode? data, int multiple) => data.HasKey("fireTarget");

    public void MoveToAttack() => EventCenter.Invoke(EventNames.ShowAttackEffectOnWheel);

    [OnLogin(LoginStep.MainScene)]
    internal static void Place() => new Node(nameof(AttackController), Global.MainScene).Add<AttackController>();
}
