namespace Tidewarden.Client;

/// <summary>Runs an attack.</summary>
public sealed class AttackController : ComponentSingleton<AttackController>
{
    /// <summary>Prepares the round of a spin's result; false when it cannot be played, which lets the wheel go at once. None can yet.</summary>
    public bool Initialize(JsonNode? data, int multiple) => false;

    public void MoveToAttack() => EventCenter.Invoke(EventNames.ShowAttackEffectOnWheel);

    [OnLogin(LoginStep.MainScene)]
    internal static void Place() => new Node(nameof(AttackController), Global.MainScene).Add<AttackController>();
}
